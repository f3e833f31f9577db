import type { InferOutput } from "valibot";
import { newRequestKey } from "@/api/request-key";
import type { visitOutput } from "@/contracts/attendance/attendance-visits";
import { branchWarningStaffCopy } from "@/features/attendance/attendance-notes";
import { defaultBranchChoice } from "@/ui/forms/default-branch-choice";

export type RecordedVisit = InferOutput<typeof visitOutput>;

/**
 * One attempt: idle → saving → recorded or failed; a failed one may be saved again under its key.
 * Another branch, or another visit, is a new attempt with a new key.
 */
export type CheckInState = { branchId: string; requestKey: string } & (
  | { status: "idle" }
  | { status: "saving" }
  | { status: "recorded"; visit: RecordedVisit }
  | { status: "failed"; message: string }
);

export type CheckInAction =
  | { type: "chooseBranch"; branchId: string; requestKey: string }
  | { type: "submit" }
  | { type: "recorded"; visit: RecordedVisit }
  | { type: "failed"; message: string }
  | { type: "recordAnother"; branchId?: string; requestKey: string };

export function startCheckIn(branchId: string, requestKey: string): CheckInState {
  return { status: "idle", branchId, requestKey };
}

export function checkInReducer(state: CheckInState, action: CheckInAction): CheckInState {
  const { status, branchId, requestKey } = state;
  const attempt = { branchId, requestKey };
  switch (action.type) {
    case "chooseBranch":
      return status === "saving" || action.branchId === branchId ? state : startCheckIn(action.branchId, action.requestKey);
    case "submit":
      return status === "idle" || status === "failed" ? { status: "saving", ...attempt } : state;
    case "recorded":
      return status === "saving" ? { status: "recorded", ...attempt, visit: action.visit } : state;
    case "failed":
      return status === "saving" ? { status: "failed", ...attempt, message: action.message } : state;
    case "recordAnother":
      return status === "recorded" ? startCheckIn(action.branchId ?? branchId, action.requestKey) : state;
  }
}

export const newCheckInRequestKey = () => newRequestKey("checkin");

type Branch = { id: string; name: string };

export function checkInBranchOptions(branches: readonly Branch[]): (Branch & { label: string })[] {
  return branches.map(({ id, name }) => ({ id, name, label: name }));
}

export const checkInDefaultBranch = (branches: readonly Branch[], preferredId = "") => defaultBranchChoice(branches, preferredId);

export const savedAttemptBranchUsable = (branches: readonly Branch[], branchId: string) => branches.some(({ id }) => id === branchId);

export const outsidePlanWarningTitle = "Recorded outside plan coverage";
export const outsidePlanWarningCopy = branchWarningStaffCopy;

export function branchWarningNotice(visit: Pick<RecordedVisit, "branchWarning">): string | null {
  return visit.branchWarning ? outsidePlanWarningCopy : null;
}
