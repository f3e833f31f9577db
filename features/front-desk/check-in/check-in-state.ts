import type { InferOutput } from "valibot";
import { newRequestKey } from "@/api/request-key";
import type { visitOutput } from "@/contracts/attendance/attendance-visits";
import { branchWarningStaffCopy } from "@/features/attendance/attendance-notes";
import { defaultBranchChoice } from "@/ui/forms/default-branch-choice";
import type { CheckInAttempt } from "./check-in-attempt-store";
import type { CheckInFailureKind } from "./failure-kind";

export type RecordedVisit = InferOutput<typeof visitOutput>;

/** Why a visit is not recorded; after "resolved-empty" the same attempt may go out again. */
export type CheckInProblem = CheckInFailureKind | "resolved-empty";

/**
 * One visit's way. Another branch, or another visit, is a new attempt with a new key.
 *   idle      may be recorded
 *   saving    the server is asked to record it
 *   resolving the server is asked what became of the saved attempt
 *   failed    not recorded, for the reason that stands there; it may be saved again under its key, or resolved
 *   recorded  the server has it
 *   kept      it waits on this phone
 */
export type CheckInState = {
  branchId: string;
  requestKey: string;
  /** The attempt as the phone has noted it; null once its outcome is known. */
  saved: CheckInAttempt | null;
} & (
  | { status: "idle" | "saving" | "resolving" }
  | { status: "kept"; tappedAt: string }
  | { status: "recorded"; visit: RecordedVisit }
  | ({ status: "failed" } & Failed)
);

type Failed = {
  problem: CheckInProblem;
  message: string;
  /** The staff assignment had changed: once that is settled, the form reads member and branches anew. */
  afterFence?: boolean;
};

export type CheckInAction =
  | { type: "chooseBranch"; branchId: string; requestKey: string }
  | { type: "submit" }
  | { type: "resolve" }
  /** The phone's note of the attempt has changed. */
  | { type: "noted"; saved: CheckInAttempt | null }
  | { type: "recorded"; visit: RecordedVisit }
  | { type: "kept"; tappedAt: string }
  | ({ type: "failed" } & Failed)
  | { type: "recordAnother"; branchId?: string; requestKey: string };

export function startCheckIn(branchId: string, requestKey: string, saved: CheckInAttempt | null = null): CheckInState {
  return { status: saved ? "resolving" : "idle", branchId, requestKey, saved };
}

export function checkInReducer(state: CheckInState, action: CheckInAction): CheckInState {
  const { status, branchId, requestKey, saved } = state;
  const attempt = { branchId, requestKey, saved };
  const isOver = status === "recorded" || status === "kept";
  switch (action.type) {
    case "chooseBranch":
      return status === "saving" || action.branchId === branchId ? state : startCheckIn(action.branchId, action.requestKey);
    case "submit":
      return status === "idle" || status === "failed" ? { status: "saving", ...attempt } : state;
    case "resolve":
      return isOver ? state : { status: "resolving", ...attempt };
    case "noted":
      return { ...state, saved: action.saved };
    case "recorded":
      return isOver ? state : { status: "recorded", ...attempt, saved: null, visit: action.visit };
    case "kept":
      return isOver ? state : { status: "kept", ...attempt, saved: null, tappedAt: action.tappedAt };
    case "failed": {
      const { type, ...failed } = action;
      return isOver ? state : { status: "failed", ...attempt, ...failed };
    }
    case "recordAnother":
      return status === "recorded" ? startCheckIn(action.branchId ?? branchId, action.requestKey) : state;
  }
}

const CLOSED_TO_RECORDING: readonly CheckInProblem[] = ["forbidden", "conflict", "bad-request", "not-found"];

/** Whether the attempt may go out as it stands. What the phone has noted is settled first. */
export function maySubmit(state: CheckInState): boolean {
  if (state.status !== "failed") return state.status === "idle";
  return !CLOSED_TO_RECORDING.includes(state.problem) && (!state.saved || state.problem === "resolved-empty");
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
