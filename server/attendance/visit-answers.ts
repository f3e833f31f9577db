/*
 * Shapes stored visits into the answers that callers get. One shape passes on nearly the whole
 * record, while the day list and the home branch notice pick their fields and look up names in the
 * records. The three share the branch warning, and nothing here writes.
 */
import { durationOf, type Visit } from "@/server/records/attendance/visits";
import { branches } from "@/server/records/gyms";
import { members } from "@/server/records/members/member";
import type { Records } from "@/server/store/records";

/** A visit as its member's list and the phone's copy hold it. */
export function visitAnswer({ outsideScope, ...visit }: Visit) {
  // The raw scope is taken out of the spread and comes back only as a warning; any field added to
  // a visit reaches this answer by itself.
  return { ...visit, durationSeconds: durationOf(visit), ...warningOf(outsideScope) };
}

/** A visit as the day of its branch lists it. */
export function dayVisitAnswer(records: Records, visit: Visit) {
  const { id, branchId, arrivedAt, source, recordedOffline, syncedAt, confirmedAt, confirmingStaffDisplayName, admissionBasis, checkedOutAt } = visit;
  // Fields are named one by one, so a new visit field stays out until it is added here. An
  // invalidated visit also counts as corrected, since invalidating stores a correction id.
  return {
    id,
    ...memberLabel(records, visit.memberId),
    branchId,
    branchName: branchNameOf(records, branchId),
    arrivedAt,
    source,
    recordedOffline,
    syncedAt,
    confirmedAt,
    confirmingStaffDisplayName,
    admissionBasis,
    checkedOutAt,
    durationSeconds: durationOf(visit),
    invalid: visit.invalid,
    corrected: visit.latestCorrectionId !== null,
    ...warningOf(visit.outsideScope),
  };
}

/** A visit at another branch, as the member's home branch hears of it. */
export function homeBranchNotice(records: Records, homeBranchId: string, visit: Visit) {
  return {
    visitId: visit.id,
    ...memberLabel(records, visit.memberId),
    homeBranchId,
    visitedBranchId: visit.branchId,
    visitedBranchName: branchNameOf(records, visit.branchId),
    arrivedAt: visit.arrivedAt,
    noticedAt: visit.createdAt,
    invalid: visit.invalid,
    corrected: visit.latestCorrectionId !== null,
    ...warningOf(visit.outsideScope),
  };
}

function memberLabel(records: Records, memberId: string) {
  // A missing member yields placeholder texts instead of a refusal, so one lost record does not
  // break a whole list.
  const member = records.get(members, memberId);
  return { memberId, memberName: member?.displayName ?? "Unknown member", memberNumber: member?.memberNumber ?? "-" };
}

function branchNameOf(records: Records, branchId: string): string {
  return records.get(branches, branchId)?.name ?? "Unknown branch";
}

function warningOf(outsideScope: Visit["outsideScope"]) {
  // The empty object adds no key when spread: without a scope the answer has no branchWarning
  // field at all, not a null one.
  return outsideScope ? { branchWarning: { code: "outside_membership_plan_scope" as const, scope: outsideScope } } : {};
}
