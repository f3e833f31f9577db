import type { InferOutput } from "valibot";
import type { ApiClient } from "@/api/staff-api";
import type { gymDisplayIssueOutput } from "@/contracts/attendance/gym-display";
import {
  GYM_DISPLAY_ALREADY_OPEN_RETRY_MS,
  gymDisplaySuspendPlan,
  isCurrentDisplayIssue,
  shouldReopenDisplay,
  shouldRetryAlreadyOpen,
  shouldRevokeLateDisplay,
  waitForPendingClose,
} from "./display-decisions";
import {
  failureFromError,
  failureRevokesDisplay,
  type GymDisplayEvent,
  type GymDisplayState,
  heldChallenge,
  initialGymDisplayState,
  newGymDisplayRequestKey,
  reduceGymDisplay,
  shouldRetryRotation,
} from "./gym-display-rules";
import { clockSkewMs, GYM_DISPLAY_REFRESH_SECONDS, refreshDelayMs, rotationDueMs, serverTimeMs } from "./gym-display-times";

type DisplayIssue = InferOutput<typeof gymDisplayIssueOutput>;

export type DisplayView = { state: GymDisplayState; names: { gymName: string; branchName: string } | null; serverSkewMs: number };

const RETRY_MS = 5_000;

type DisplayControllerOptions = { readApi: () => ApiClient; appActive: boolean; onChange: (view: DisplayView) => void };

/**
 * Drives one display on one screen. Each open, close, suspension and loss of focus begins a new generation: an answer that was
 * asked for in an older one changes nothing, and a display that it brings is closed again. Losing the focus ends the display
 * for good; leaving the foreground suspends it, and the return opens it again without a tap.
 */
export function createDisplayController({ readApi, appActive: startsActive, onChange }: DisplayControllerOptions) {
  let view: DisplayView = { state: initialGymDisplayState, names: null, serverSkewMs: 0 };
  let branchId = "";
  let focused = true;
  let appActive = startsActive;
  /** This screen must hold no display. */
  let closed = true;
  let suspended = false;
  let heldDisplayId: string | null = null;
  /** Every retry of an open that got no answer goes out under its key. */
  let openRequestKey: string | null = null;
  let cachedAssignmentId: string | null = null;
  let refreshAfterSeconds = GYM_DISPLAY_REFRESH_SECONDS;
  let generation = 0;
  let pendingClose: Promise<void> | null = null;
  /** Displays whose close got no answer: each would keep the branch from the next one. */
  const leftOpen = new Set<string>();
  let timer: ReturnType<typeof setTimeout> | undefined;

  const isActive = () => focused && appActive;

  const dispatch = (event: GymDisplayEvent, change: Partial<DisplayView> = {}) => {
    view = { ...view, ...change, state: reduceGymDisplay(view.state, event) };
    onChange(view);
  };

  /** The one timer: for the next code, or for another try. */
  const schedule = (work: () => unknown, delayMs: number) => {
    clearTimeout(timer);
    if (isActive() && !closed) timer = setTimeout(() => void work(), delayMs);
  };

  const readAssignment = async () => {
    cachedAssignmentId = (await readApi().attendanceVisits.context()).assignmentId;
    return cachedAssignmentId;
  };

  /** Always fulfils. */
  const closeBestEffort = async (displayId: string) => {
    leftOpen.add(displayId);
    try {
      const expectedAssignmentId = cachedAssignmentId ?? (await readAssignment());
      await readApi().gymDisplay.close({ displayId, expectedAssignmentId });
    } catch (error) {
      if (failureFromError(error) === "unavailable") return;
    }
    leftOpen.delete(displayId);
  };

  const trackPendingClose = (close: Promise<void>) => {
    pendingClose = pendingClose ? pendingClose.then(() => close) : close;
  };

  /** Gives up whatever is held; answers that are still to come find a new generation. */
  const end = () => {
    clearTimeout(timer);
    generation += 1;
    closed = true;
    openRequestKey = null;
    const displayId = heldDisplayId;
    heldDisplayId = null;
    dispatch({ type: "close" }, { names: null });
    if (displayId) trackPendingClose(closeBestEffort(displayId));
  };

  const releaseRevokedDisplay = () => {
    closed = true;
    heldDisplayId = null;
    openRequestKey = null;
    suspended = false;
  };

  /** False for an answer without a code, and for one that came after the close. */
  const applyIssue = (type: "opened" | "refreshed", issue: DisplayIssue): boolean => {
    const { display, token, issuedAt, expiresAt } = issue;
    if (closed) {
      void closeBestEffort(display.displayId);
      return false;
    }
    if (!token || !issuedAt || !expiresAt) return false;
    const serverSkewMs = clockSkewMs(display.serverNow, performance.now());
    const challenge = { token, issuedAt, expiresAt };
    refreshAfterSeconds = issue.refreshAfterSeconds;
    heldDisplayId = display.displayId;
    const names = { gymName: display.gymName, branchName: display.branchName };
    dispatch({ type, displayId: display.displayId, challenge }, { names, serverSkewMs });
    scheduleRotation();
    return true;
  };

  const scheduleRotation = () => {
    const challenge = heldChallenge(view.state);
    if (challenge) schedule(rotate, refreshDelayMs(rotationDueMs(challenge, refreshAfterSeconds), serverTimeMs(performance.now(), view.serverSkewMs)));
  };

  /** `isReopen`: nobody may stand there to try again, and a phone that wakes up has no network yet. */
  const open = async ({ isReopen = false }: { isReopen?: boolean } = {}) => {
    // A chip that is pressed meanwhile is for the next open.
    const branch = branchId;
    if (!branch) return;
    clearTimeout(timer);
    generation += 1;
    const requestedGeneration = generation;
    const isOver = () => generation !== requestedGeneration;
    const revokeLate = ({ display: { displayId } }: DisplayIssue) => {
      const late = { requestedGeneration, currentGeneration: generation, heldDisplayId, responseDisplayId: displayId };
      if (shouldRevokeLateDisplay(late)) trackPendingClose(closeBestEffort(displayId));
    };
    closed = false;
    suspended = false;
    dispatch({ type: "open" });

    const awaitedOwnClose = pendingClose !== null || leftOpen.size > 0;
    await waitForPendingClose(pendingClose);
    if (leftOpen.size > 0 && !isOver()) await waitForPendingClose(Promise.all([...leftOpen].map(closeBestEffort)));
    if (isOver()) return;
    pendingClose = null;

    for (let alreadyRetried = false; ; alreadyRetried = true) {
      try {
        const requestKey = openRequestKey ?? newGymDisplayRequestKey();
        openRequestKey = requestKey;
        const expectedAssignmentId = await readAssignment();
        if (isOver()) return;
        const issue = await readApi().gymDisplay.open({ branchId: branch, requestKey, expectedAssignmentId });
        if (isOver()) return revokeLate(issue);
        if (applyIssue("opened", issue) || closed) return;
        // A repeated open names its display, but tells its first code only once.
        if (issue.display.status === "open") {
          const next = await readApi().gymDisplay.refresh({ displayId: issue.display.displayId, expectedAssignmentId });
          if (isOver()) return revokeLate(next);
          if (applyIssue("opened", next)) return;
        }
        throw new Error("open issued no challenge");
      } catch (error) {
        if (isOver()) return;
        const failure = failureFromError(error);
        if (failure === "gone" || failure === "already-open") openRequestKey = null;
        if (shouldRetryAlreadyOpen({ failure, awaitedOwnClose, alreadyRetried })) {
          await new Promise((resolve) => setTimeout(resolve, GYM_DISPLAY_ALREADY_OPEN_RETRY_MS));
          if (isOver()) return;
          continue;
        }
        if (failureRevokesDisplay(failure)) releaseRevokedDisplay();
        dispatch({ type: "open-failed", failure });
        if (isReopen && failure === "unavailable") schedule(() => open({ isReopen }), RETRY_MS);
        return;
      }
    }
  };

  const rotate = async () => {
    const requestedDisplayId = heldDisplayId;
    const { phase } = view.state;
    if (!isActive() || !requestedDisplayId || !heldChallenge(view.state) || (phase !== "showing" && phase !== "unreachable")) return;
    const requestedGeneration = generation;
    dispatch({ type: "refresh" });
    try {
      const expectedAssignmentId = cachedAssignmentId ?? (await readAssignment());
      const issue = await readApi().gymDisplay.refresh({ displayId: requestedDisplayId, expectedAssignmentId });
      const answer = { requestedDisplayId, heldDisplayId, responseDisplayId: issue.display.displayId, requestedGeneration, currentGeneration: generation };
      if (isCurrentDisplayIssue(answer)) {
        if (!applyIssue("refreshed", issue)) throw new Error("rotation issued no challenge");
      } else if (generation === requestedGeneration && heldDisplayId === requestedDisplayId) {
        releaseRevokedDisplay();
        dispatch({ type: "refresh-failed", failure: "gone" });
      }
    } catch (error) {
      if (generation !== requestedGeneration) return;
      const failure = failureFromError(error);
      if (failureRevokesDisplay(failure)) releaseRevokedDisplay();
      dispatch({ type: "refresh-failed", failure });
      if (shouldRetryRotation(failure)) schedule(rotate, RETRY_MS);
    }
  };

  const resume = () => {
    if (!isActive()) return;
    const { state } = view;
    if (state.phase === "showing") scheduleRotation();
    else if (state.phase === "unreachable" && state.challenge && state.failure === "unavailable") void rotate();
  };

  return {
    setBranch(id: string) {
      branchId = id;
    },
    /** Staff chose another branch: an open for it never repeats the last one. */
    chooseBranch(id: string) {
      openRequestKey = null;
      branchId = id;
    },
    open: () => void open(),
    rotate: () => void rotate(),
    close() {
      suspended = false;
      end();
    },
    focus() {
      focused = true;
      resume();
    },
    /** Also when the screen goes. */
    blur() {
      focused = false;
      suspended = false;
      end();
    },
    setAppActive(active: boolean) {
      const wasActive = appActive;
      appActive = active;
      if (!active) {
        const { suspends } = gymDisplaySuspendPlan({ heldDisplayId, closed });
        if (!suspends) return;
        end();
        suspended = true;
      } else if (!wasActive) {
        if (shouldReopenDisplay({ appActive, focused, suspended })) void open({ isReopen: true });
        else resume();
      }
    },
  };
}
