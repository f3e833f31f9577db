import type { InferOutput } from "valibot";
import type { visitContextOutput } from "@/contracts/attendance/attendance-visits";
import { canRecordAttendance, type StaffRole } from "@/features/frame/role-rights";

/** What the server says about the staff member's own work with visits, and about the gym's zone. */
export type VisitContext = InferOutput<typeof visitContextOutput>;

/** A branch of the gym's whole history, closed ones included. */
export type AttendanceBranch = { id: string; name: string; status: string };

type Role = StaffRole | null | undefined;

export function attendanceCapabilities(role: Role): { readVisits: boolean; recordVisits: boolean; seePassNotices: boolean } {
  const atDesk = canRecordAttendance(role);
  return { readVisits: atDesk, recordVisits: atDesk, seePassNotices: role === "owner" || role === "admin" };
}

type Right = { isHeld: boolean; everywhere: boolean; branchIds: readonly string[] };

const holdsAt = ({ isHeld, everywhere, branchIds }: Right, branchId: string) => isHeld && (everywhere || branchIds.includes(branchId));

export function canCheckOutAt(context: VisitContext | null | undefined, branchId: string): boolean {
  return Boolean(context && holdsAt({ isHeld: context.canCheckOut, everywhere: context.checkOutBusinessWide, branchIds: context.checkOutBranchIds }, branchId));
}

/** Whoever moves an arrival must also be allowed to add missed visits there. */
export function arrivalCorrectionAllowed(context: VisitContext | null | undefined, branchId: string): boolean {
  if (!context) return false;
  return holdsAt(
    { isHeld: context.canRecordRetrospective, everywhere: context.retrospectiveBusinessWide, branchIds: context.retrospectiveBranchIds },
    branchId,
  );
}

type CorrectableVisit = { branchId: string; corrected?: boolean; invalid?: boolean };

export function correctionsOffered(context: VisitContext | null | undefined, { branchId, corrected, invalid }: CorrectableVisit): boolean {
  if (!context || corrected || invalid) return false;
  return holdsAt({ isHeld: context.canCorrect, everywhere: context.correctBusinessWide, branchIds: context.correctBranchIds }, branchId);
}
