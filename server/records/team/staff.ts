import { recordKind } from "@/server/store/record-kind";

/** One person's membership in the staff of a gym. It is never reopened: access that comes back is a new assignment. */
export type StaffAssignment = {
  id: string;
  accountId: string;
  role: string;
  startsAt: string;
  endedAt: string | null;
  endedByAssignmentId: string | null;
  endReason: string | null;
  homeBranchId: string | null;
  mayRecordMeasurements: boolean;
};

/** A staff capability or a finance right, given at one branch or (branchId null) at all of them. */
export type Grant = {
  id: string;
  assignmentId: string;
  capability: string;
  branchId: string | null;
  grantedByAssignmentId: string;
  grantedAt: string;
  revokedByAssignmentId: string | null;
  revokedAt: string | null;
};

export const staffAssignments = recordKind<StaffAssignment>("staffAssignments", { indexes: ["accountId"] });
export const staffGrants = recordKind<Grant>("staffGrants", { indexes: ["assignmentId"] });
export const financeGrants = recordKind<Grant>("financeGrants", { indexes: ["assignmentId"] });

export function isActive(assignment: StaffAssignment, now: string): boolean {
  return assignment.startsAt <= now && assignment.endedAt === null;
}
