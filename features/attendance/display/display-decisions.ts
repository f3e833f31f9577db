import type { GymDisplayFailure } from "./gym-display-rules";

/** How long the opening of a display waits for this screen's own closes: the server allows a branch one display. */
export const GYM_DISPLAY_CLOSE_WAIT_MS = 3_000;
export const GYM_DISPLAY_ALREADY_OPEN_RETRY_MS = 500;

type Generations = { requestedGeneration: number; currentGeneration: number };

/** The answer belongs to the display that is still held. */
export function isCurrentDisplayIssue(issue: Generations & { requestedDisplayId: string; heldDisplayId: string | null; responseDisplayId: string }): boolean {
  const { requestedDisplayId, heldDisplayId, responseDisplayId, requestedGeneration, currentGeneration } = issue;
  return currentGeneration === requestedGeneration && heldDisplayId === requestedDisplayId && responseDisplayId === requestedDisplayId;
}

/** The answer comes too late, with a display that nobody shows. */
export function shouldRevokeLateDisplay(issue: Generations & { heldDisplayId: string | null; responseDisplayId: string }): boolean {
  return issue.currentGeneration !== issue.requestedGeneration && issue.responseDisplayId !== issue.heldDisplayId;
}

/** Whether leaving the foreground ends something that the return must begin again. */
export function gymDisplaySuspendPlan({ heldDisplayId, closed }: { heldDisplayId: string | null; closed: boolean }) {
  return { suspends: heldDisplayId !== null || !closed, revokeDisplayId: heldDisplayId };
}

export function shouldReopenDisplay({ appActive, focused, suspended }: { appActive: boolean; focused: boolean; suspended: boolean }): boolean {
  return appActive && focused && suspended;
}

/** The server may not have finished closing this screen's own display. */
export function shouldRetryAlreadyOpen(open: { failure: GymDisplayFailure; awaitedOwnClose: boolean; alreadyRetried: boolean }): boolean {
  return open.failure === "already-open" && open.awaitedOwnClose && !open.alreadyRetried;
}

/** Ends with the closes, however they end, or after the longest wait. Never fails. */
export function waitForPendingClose(pending: Promise<unknown> | null, longestMs: number = GYM_DISPLAY_CLOSE_WAIT_MS): Promise<void> {
  if (!pending) return Promise.resolve();
  return new Promise((resolve) => {
    const timer = setTimeout(resolve, Math.max(0, longestMs));
    const settled = () => {
      clearTimeout(timer);
      resolve();
    };
    pending.then(settled, settled);
  });
}
