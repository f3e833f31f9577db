import { randomUUID } from "node:crypto";
import type { GymCall } from "@/server/calls/call";
import type { KeyRule } from "@/server/calls/request-keys";
import { admissionOf } from "@/server/records/attendance/admission";
import { NEW_VISIT, type Visit, visits } from "@/server/records/attendance/visits";
import { branches } from "@/server/records/gyms";
import { members, wasArchivedAt } from "@/server/records/members/member";
import { staffName } from "@/server/records/team/staff-names";
import { addDays, businessDateAt } from "@/server/store/business-dates";
import { CLOCK_SKEW } from "@/server/store/clock";
import type { Records } from "@/server/store/records";
import { refuse } from "@/server/store/refusal";
import { refuseOtherAssignment } from "@/server/team/assignment-fence";
import { visitAnswer } from "./visit-answers";

const WINDOW_DAYS = 7;

type CheckIn = { memberId: string; branchId: string; requestKey: string; expectedAssignmentId: string };

/** A repeated request is told how the visit stands now: the phone would put an older state over what it pulled since. */
export function repeatVisit(remembered: { id: string }, { records }: Pick<GymCall, "records">) {
  return visitAnswer(records.need(visits, remembered.id, "visit not found"));
}

/** A check-in whose live answer was lost comes again as one made offline: member, branch and key make it the same write. */
export const checkInKey = {
  field: "requestKey",
  sameWrite: ({ memberId, branchId }) => ["check-in", memberId, branchId],
  repeat: repeatVisit,
} satisfies KeyRule<CheckIn, ReturnType<typeof visitAnswer>, GymCall>;

/** Records an arrival by the server's clock. An archived member is refused with the status that the caller expects. */
export function recordNow(call: GymCall, input: CheckIn, archivedStatus: 400 | 409): Visit {
  const member = call.records.need(members, input.memberId, "member not found");
  refuseOtherAssignment(call, input.expectedAssignmentId);
  if (member.status === "archived") refuse(archivedStatus, "member is archived");
  refuseClosedBranch(call.records, input.branchId);
  return storeVisit(call, input, { arrivedAt: call.now });
}

/** Records an arrival that the server hears of later, up to seven business dates of the gym back. */
export function recordLater(call: GymCall, input: CheckIn & { arrivedAt: string }, change: Partial<Visit>): Visit {
  const { records, now, today, gym } = call;
  const member = records.need(members, input.memberId, "member not found");
  refuseOtherAssignment(call, input.expectedAssignmentId);
  const arrivedAt = new Date(input.arrivedAt).toISOString();
  if (Date.parse(arrivedAt) > Date.parse(now) + CLOCK_SKEW) refuse(400, "arrival must not be in the future");
  if (businessDateAt(arrivedAt, gym.timezone) < addDays(today, -WINDOW_DAYS)) refuse(400, "arrival is outside the 7-day window");
  refuseClosedBranch(records, input.branchId);
  if (wasArchivedAt(member, arrivedAt)) refuse(409, "member was not active at arrival");
  return storeVisit(call, input, { ...change, arrivedAt });
}

/** What somebody vouches for who adds a visit that the desk missed. */
export function attestation({ records, assignment, now }: GymCall, { arrivedAt, reason }: { arrivedAt: string; reason: string }): Partial<Visit> {
  return {
    source: "retrospective",
    attestedArrivalAt: new Date(arrivedAt).toISOString(),
    confirmedAt: now,
    retrospectiveReason: reason,
    confirmingStaffDisplayName: staffName(records, assignment),
  };
}

/** The reason is compared word for word, also for a branch that the gym never had. */
function refuseClosedBranch(records: Records, branchId: string): void {
  if (records.get(branches, branchId)?.status !== "active") refuse(400, "invalid branch");
}

type Stored = Partial<Visit> & Pick<Visit, "arrivedAt">;

function storeVisit({ records, gym, assignment, now }: GymCall, { memberId, branchId, requestKey }: CheckIn, change: Stored): Visit {
  const { admissionBasis, outsideScope } = admissionOf(records, { memberId, branchId, arrivedAt: change.arrivedAt, timezone: gym.timezone });
  const recorded = { recordedByAssignmentId: assignment.id, createdAt: now };
  return records.put(visits, { ...NEW_VISIT, id: randomUUID(), memberId, branchId, requestKey, admissionBasis, outsideScope, ...recorded, ...change });
}
