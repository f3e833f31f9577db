/*
 * Declares the calls that record, check out, list, correct and look up gym visits. Recording,
 * corrections and pass scans are handed to the neighbouring modules, while check-out and the lists
 * work on the records right here. Stored visits go out through visitAnswer or a sibling of it. The
 * recording calls, check-out, correct and scanPass name a request key, and resolve finds a visit
 * again by member and that key.
 */
import type { TimeZoneName } from "@/contracts/fields/time-zones";
import { type GymCall, isDeskStaff } from "@/server/calls/call";
import { family } from "@/server/calls/family";
import { activeBranches } from "@/server/gym/branches";
import { type Visit, visits } from "@/server/records/attendance/visits";
import { branches } from "@/server/records/gyms";
import { homeBranchAt, members } from "@/server/records/members/member";
import { endOfDay, startOfDay } from "@/server/store/business-dates";
import { newestFirst } from "@/server/store/newest-first";
import { refuse } from "@/server/store/refusal";
import { resolveScan, scanKey, scanPass } from "./pass-scans";
import { dayVisitAnswer, homeBranchNotice, visitAnswer } from "./visit-answers";
import { correctVisit, mayCorrect, previewCorrection } from "./visit-corrections";
import { attestation, checkInKey, recordLater, recordNow, repeatVisit } from "./visit-recording";
import { mayAtVisit } from "./visit-rights";

/**
 * dayList takes no cursor, so a busier day shows only its 200 newest arrivals.
 */
const DAY_VISITS_MAX = 200;

export const attendanceVisitsFamily = family("attendanceVisits", {
  context: {
    allow: isDeskStaff,
    run: (call) => {
      const checkOut = reachOf(call, "attendance.check_out");
      const retrospective = reachOf(call, "attendance.retrospective");
      const correct = reachOf(call, "attendance.correct");
      return {
        assignmentId: call.assignment.id,
        businessTimezone: call.gym.timezone,
        canCheckOut: checkOut.somewhere,
        checkOutBusinessWide: checkOut.everywhere,
        checkOutBranchIds: checkOut.branchIds,
        canRecordRetrospective: retrospective.somewhere,
        retrospectiveBusinessWide: retrospective.everywhere,
        retrospectiveBranchIds: retrospective.branchIds,
        canCorrect: correct.somewhere,
        correctBusinessWide: correct.everywhere,
        correctBranchIds: correct.branchIds,
      };
    },
  },

  // A 409 makes the phone ask what was stored, so an archived member is a wrong value here.
  record: { allow: isDeskStaff, key: checkInKey, run: (call, input) => visitAnswer(recordNow(call, input, 400)) },

  recordOffline: {
    allow: isDeskStaff,
    key: checkInKey,
    // The call's own time goes in as syncedAt: it tells when the visit reached the server, not
    // when the member came in.
    run: (call, input) => visitAnswer(recordLater(call, input, { recordedOffline: true, syncedAt: call.now })),
  },

  recordRetrospective: {
    // The right is asked for the branch named in the input, so holding it at one branch does not
    // open another.
    allow: ({ can }, { branchId }) => can("attendance.retrospective", branchId),
    key: { field: "requestKey", repeat: repeatVisit },
    run: (call, input) => visitAnswer(recordLater(call, input, attestation(call, input))),
  },

  checkOut: {
    // The input names a visit and no branch, so the right is judged from the visit's id.
    allow: (call, { visitId }) => mayAtVisit(call, "attendance.check_out", visitId),
    key: { field: "requestKey", repeat: repeatVisit },
    run: ({ records, now }, { memberId, visitId }) => {
      const visit = records.need(visits, visitId, "visit not found");
      // A visit of another member gets the same answer as a missing one, so the reply does not
      // give away that the id exists.
      if (visit.memberId !== memberId) refuse(404, "visit not found");
      if (visit.checkedOutAt !== null) refuse(409, "visit already checked out");
      if (visit.invalid) refuse(400, "an invalidated visit cannot be checked out");
      // A phone whose clock runs ahead may have sent an arrival that is still to come.
      const isAhead = visit.arrivedAt > now;
      // With an arrival at 10:05 and a clock at 10:00 the check-out becomes 10:05: the visit lasts
      // no time at all, but never ends before it began.
      return visitAnswer(records.put(visits, { ...visit, checkedOutAt: isAhead ? visit.arrivedAt : now }));
    },
  },

  list: {
    run: ({ records }, { memberId, limit }) => {
      // Without this an unknown member would look like one who never came.
      records.need(members, memberId, "member not found");
      return { visits: newestFirst(records.where(visits, { memberId }), arrivalOf, { limit }).rows.map(visitAnswer) };
    },
  },

  dayList: {
    run: ({ records, gym, today }, { branchId, date = today }) => {
      records.need(branches, branchId, "branch not found");
      // The day runs by the gym's timezone: at UTC+1, an arrival at 23:30 UTC on 9 March belongs
      // to 10 March.
      const onThatDay = records
        .between(visits, "arrivedAt", startOfDay(date, gym.timezone), endOfDay(date, gym.timezone))
        .filter((visit) => visit.branchId === branchId);
      // The branch filter has to come before this cut, or visits at other branches would use up
      // the 200 rows.
      const { rows } = newestFirst(onThatDay, arrivalOf, { limit: DAY_VISITS_MAX });
      return { date, timezone: gym.timezone as TimeZoneName, visits: rows.map((visit) => dayVisitAnswer(records, visit)) };
    },
  },

  homeBranchNotices: {
    run: ({ records }, { branchId, ...page }) => {
      records.need(branches, branchId, "branch not found");
      // The home branch is taken as of the arrival. If a member moved from A to B on 1 March, a
      // visit to C in February is a notice for A and one in April a notice for B. Visits at the
      // asking branch itself drop out, as do those whose member is not found.
      const elsewhere = records.all(visits).filter((visit) => {
        const member = visit.branchId === branchId ? undefined : records.get(members, visit.memberId);
        return member && homeBranchAt(member, visit.arrivedAt) === branchId;
      });
      const { rows, nextCursor } = newestFirst(elsewhere, arrivalOf, page);
      return { notices: rows.map((visit) => homeBranchNotice(records, branchId, visit)), nextCursor };
    },
  },

  resolve: {
    run: ({ records }, { memberId, requestKey }) => {
      // The key counts only together with the member, so one used for somebody else answers null,
      // just as an unused one does.
      const visit = records.where(visits, { memberId }).find((candidate) => candidate.requestKey === requestKey);
      return { visit: visit ? visitAnswer(visit) : null };
    },
  },

  previewCorrection: { allow: mayCorrect, run: previewCorrection },

  correct: { allow: mayCorrect, key: { field: "requestKey" }, run: correctVisit },

  scanPass: { allow: isDeskStaff, key: scanKey, run: scanPass },

  resolvePass: { allow: isDeskStaff, run: resolveScan },
});

/**
 * Stands below the calls that use it, which works because they read it only when they run, after
 * the module has loaded.
 */
const arrivalOf = ({ arrivedAt, id }: Visit) => ({ at: arrivedAt, id });

/** Where the caller holds a right: at all branches, or at those listed. */
function reachOf({ can, records }: GymCall, right: string) {
  const everywhere = can(right, null);
  // An empty list means "everywhere" or "nowhere", so read it together with the two flags.
  // Deactivated branches are not listed: a right held only at one of those gives somewhere =
  // false.
  const branchIds = everywhere ? [] : activeBranches(records).flatMap(({ id }) => (can(right, id) ? [id] : []));
  return { everywhere, branchIds, somewhere: everywhere || branchIds.length > 0 };
}
