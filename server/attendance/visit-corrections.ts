/*
 * Previews and stores corrections of visits. Both paths go through decideCorrection, which runs
 * the checks and computes the visit as it would stand, so they refuse for the same reasons.
 * Storing adds a correction record and overwrites the visit with the new state. The visit's latest
 * correction id then acts as its revision, which the next request has to name.
 */
import { randomUUID } from "node:crypto";
import type { InferOutput } from "valibot";
import type { visitCorrectionInput } from "@/contracts/attendance/attendance-visits";
import type { GymCall } from "@/server/calls/call";
import { durationOf, type Visit, type VisitCorrection, visitCorrections, visits } from "@/server/records/attendance/visits";
import { businessDateAt } from "@/server/store/business-dates";
import { refuse } from "@/server/store/refusal";
import { refuseOtherAssignment } from "@/server/team/assignment-fence";
import { visitAnswer } from "./visit-answers";
import { mayAtVisit } from "./visit-rights";

type Request = InferOutput<typeof visitCorrectionInput>;

/** Whoever moves an arrival also needs the right to record missed visits there. */
export function mayCorrect(call: GymCall, { kind, visitId }: Request): boolean {
  // An unknown visit passes both rights checks and is refused as not found later, in
  // decideCorrection.
  return mayAtVisit(call, "attendance.correct", visitId) && (kind !== "arrival" || mayAtVisit(call, "attendance.retrospective", visitId));
}

/** What a correction would do. Writes nothing, so the same request can follow as the correction itself. */
export function previewCorrection(call: GymCall, request: Request) {
  const { original, effective } = decideCorrection(call, request);
  const [before, after] = [durationOf(original), durationOf(effective)];
  return {
    original: visitAnswer(original),
    effective: { invalid: effective.invalid, arrivedAt: effective.arrivedAt, checkedOutAt: effective.checkedOutAt, durationSeconds: after },
    effect: { visitCountDelta: effective.invalid ? -1 : 0, durationSecondsDelta: before === null || after === null ? null : after - before },
  };
}

export function correctVisit(call: GymCall, request: Request): VisitCorrection {
  const { records, assignment, now } = call;
  // This comes before both writes, so a refused request leaves neither a correction nor a changed
  // visit.
  const { effective } = decideCorrection(call, request);
  // Only the time that belongs to the kind is filled in. Removing a check-out leaves both times
  // null, so the kind has to be read along with them.
  const correction = records.put(visitCorrections, {
    id: randomUUID(),
    visitId: request.visitId,
    kind: request.kind,
    reason: request.reason,
    linkedVisitId: (request.kind === "invalidate" && request.linkedVisitId) || null,
    correctedArrivedAt: request.kind === "arrival" ? effective.arrivedAt : null,
    correctedCheckedOutAt: request.kind === "checkout_set" ? effective.checkedOutAt : null,
    expectedRevisionId: request.expectedRevisionId,
    correctedByAssignmentId: assignment.id,
    requestKey: request.requestKey,
    createdAt: now,
  });
  // Without the new id on the visit, a second request based on the old state would still pass the
  // revision check.
  records.put(visits, { ...effective, latestCorrectionId: correction.id });
  return correction;
}

/** All checks of a correction, and the visit as it would count after it. */
function decideCorrection(call: GymCall, request: Request): { original: Visit; effective: Visit } {
  const original = call.records.need(visits, request.visitId, "visit not found");
  // A wrong member gets the same answer as an unknown visit, so the reply does not reveal that the
  // visit exists.
  if (original.memberId !== request.memberId) refuse(404, "visit not found");
  refuseOtherAssignment(call, request.expectedAssignmentId);
  // The first correction expects null. If two requests both send null, the second finds the first
  // one's id and gets 409. This precedes the invalid check, so a stale request hears of the
  // conflict first.
  if (original.latestCorrectionId !== request.expectedRevisionId) refuse(409, "the visit was corrected by somebody else");
  if (original.invalid) refuse(400, "an invalidated visit cannot be corrected");
  return { original, effective: { ...original, ...correctedFields(call, original, request) } };
}

function correctedFields(call: GymCall, visit: Visit, request: Request): Partial<Visit> {
  switch (request.kind) {
    case "invalidate":
      if (request.linkedVisitId) call.records.need(visits, request.linkedVisitId, "linked visit not found");
      return { invalid: true };
    case "arrival":
      // Converting to ISO text in UTC gives the times one format, which the string comparisons
      // below need to follow the order of time.
      return { arrivedAt: correctedArrival(call, visit, new Date(request.correctedArrivedAt).toISOString()) };
    case "checkout_set":
      return { checkedOutAt: correctedCheckOut(call, visit, new Date(request.correctedCheckedOutAt).toISOString()) };
    case "checkout_remove":
      if (visit.checkedOutAt === null) refuse(400, "the visit has no check-out");
      return { checkedOutAt: null };
  }
}

/** An arrival stays on its business date: the day's counts are not moved by a correction. */
function correctedArrival({ gym, now }: GymCall, visit: Visit, arrivedAt: string): string {
  if (arrivedAt > now) refuse(400, "arrival must not be in the future");
  // The day is taken in the gym's time zone: an arrival at 00:10 there cannot move to 23:50 of the
  // evening before, even if the UTC date stays the same.
  const isSameDay = businessDateAt(arrivedAt, gym.timezone) === businessDateAt(visit.arrivedAt, gym.timezone);
  if (!isSameDay) refuse(400, "the arrival must stay on its day");
  // Equal times are refused, so a visit keeps a duration above zero. While there is no check-out,
  // only the present limits the arrival.
  if (visit.checkedOutAt !== null && arrivedAt >= visit.checkedOutAt) refuse(400, "the arrival must be before the check-out");
  return arrivedAt;
}

function correctedCheckOut({ now }: GymCall, visit: Visit, checkedOutAt: string): string {
  if (checkedOutAt > now) refuse(400, "the check-out must not be in the future");
  // The arrival itself is refused as a check-out, while the instant of the call is still allowed.
  if (checkedOutAt <= visit.arrivedAt) refuse(400, "the check-out must be after the arrival");
  return checkedOutAt;
}
