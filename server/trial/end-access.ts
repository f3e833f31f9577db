/*
 * Switches the access of one account in the sample gym. The latest assignment is ended if it is
 * active, and giving access back opens a new one that takes over its unrevoked grants. One time
 * from the caller serves as both the end and the new start.
 */
import { randomUUID } from "node:crypto";
import { accounts } from "@/server/records/accounts";
import { financeGrants, isActive, type StaffAssignment, staffAssignments, staffGrants } from "@/server/records/team/staff";
import { sampleGym } from "@/server/sample/sample-gym";
import type { Records } from "@/server/store/records";
import { refuse } from "@/server/store/refusal";
import type { Store } from "@/server/store/store";

/** Ends somebody's access, or gives it back under a new assignment, so that the old one is stale. */
export function setAccess(store: Store, { email, ended }: { email: string; ended: boolean }, now: string): { assignmentId: string; ended: boolean } {
  const { records } = sampleGym(store);
  const [account] = records.where(accounts, { email });
  // Undefined for an unknown address as well as for an account without assignments, so one refusal
  // covers both.
  const latest = account && records.where(staffAssignments, { accountId: account.id }).at(-1);
  if (!latest) refuse(404, "this account never worked in the sample gym");
  // Runs in both directions: giving access back to somebody still active ends the old assignment
  // first. One that ended earlier keeps its time and reason.
  if (isActive(latest, now)) records.put(staffAssignments, { ...latest, endedAt: now, endReason: "Ended for a trial" });
  return { assignmentId: ended ? latest.id : reopen(records, latest, now), ended };
}

/**
 * The role and the other fields carry over from the earlier assignment. The grants are copied
 * under new ids, and the old ones stay where they were.
 */
function reopen(records: Records, earlier: StaffAssignment, now: string): string {
  const assignment = { ...earlier, id: randomUUID(), startsAt: now, endedAt: null, endedByAssignmentId: null, endReason: null };
  records.put(staffAssignments, assignment);
  for (const kind of [staffGrants, financeGrants]) {
    for (const grant of records.where(kind, { assignmentId: earlier.id, revokedAt: null })) {
      records.put(kind, { ...grant, id: randomUUID(), assignmentId: assignment.id });
    }
  }
  return assignment.id;
}
