import { readFailure } from "@/api/read-failure";
import type { RefusalOf } from "@/contracts/contract";

/** The code on the screen; its times are the server's. */
export type DisplayChallenge = { token: string; issuedAt: string; expiresAt: string };

/** "unavailable" alone is worth trying again by itself; "gone" means that the server has no such display any more, or that its branch has closed. */
export type GymDisplayFailure = "gone" | "forbidden" | "unauthorized" | "already-open" | "unavailable";

/**
 * One display as one screen knows it:
 *   idle          until it is first opened
 *   opening       asked for
 *   showing       with a code
 *   refreshing    the next code is asked for, the last one still shown
 *   unreachable   after a failure; the last code, if there is one, runs out on the screen
 *   already-open  the branch has a display elsewhere
 *   closed        by staff, because the screen was left, or by the server
 * It can be opened from idle, unreachable, already-open and closed, and closed from everywhere.
 */
export type GymDisplayState =
  | { phase: "idle" | "opening" | "already-open" | "closed" }
  | { phase: "showing" | "refreshing"; displayId: string; challenge: DisplayChallenge }
  | { phase: "unreachable"; displayId: string | null; challenge: DisplayChallenge | null; failure: GymDisplayFailure };

export type GymDisplayPhase = GymDisplayState["phase"];

export type GymDisplayEvent =
  | { type: "open" | "refresh" | "close" | "closed" }
  | { type: "opened" | "refreshed"; displayId: string; challenge: DisplayChallenge }
  | { type: "open-failed" | "refresh-failed"; failure: GymDisplayFailure };

export const initialGymDisplayState: GymDisplayState = { phase: "idle" };

/** An event that does not fit the phase, such as an answer after the display was closed, changes nothing. */
export function reduceGymDisplay(state: GymDisplayState, event: GymDisplayEvent): GymDisplayState {
  switch (event.type) {
    case "open":
      return state.phase === "opening" || state.phase === "showing" || state.phase === "refreshing" ? state : { phase: "opening" };
    case "opened":
      return state.phase === "opening" ? showing(event) : state;
    case "open-failed":
      return state.phase === "opening" ? failed(event.failure, { displayId: null, challenge: null }) : state;
    case "refresh": {
      if (state.phase !== "showing" && state.phase !== "unreachable") return state;
      const { displayId, challenge } = state;
      return displayId && challenge ? { phase: "refreshing", displayId, challenge } : state;
    }
    case "refreshed":
      return state.phase === "refreshing" ? showing(event) : state;
    case "refresh-failed":
      return state.phase === "refreshing" ? failed(event.failure, state) : state;
    case "close":
    case "closed":
      return { phase: "closed" };
  }
}

function showing({ displayId, challenge }: { displayId: string; challenge: DisplayChallenge }): GymDisplayState {
  return { phase: "showing", displayId, challenge };
}

type Held = { displayId: string | null; challenge: DisplayChallenge | null };

function failed(failure: GymDisplayFailure, { displayId, challenge }: Held): GymDisplayState {
  if (failure === "gone") return { phase: "closed" };
  if (failure === "already-open") return { phase: "already-open" };
  return { phase: "unreachable", displayId, challenge, failure };
}

export function heldChallenge(state: GymDisplayState): DisplayChallenge | null {
  return "challenge" in state && state.challenge?.token ? state.challenge : null;
}

/** While somebody may scan a code, or the next one may still come. */
export function shouldKeepDisplayAwake(state: GymDisplayState): boolean {
  return "displayId" in state && state.displayId !== null;
}

const ALREADY_OPEN_REASON: RefusalOf<"gymDisplay.open"> = "gym display already open";
const CLOSED_BRANCH_REASON: RefusalOf<"gymDisplay.open"> = "invalid branch";

export function failureFromError(error: unknown): GymDisplayFailure {
  const { kind, reason } = readFailure(error);
  if (kind === "unauthorized" || kind === "forbidden") return kind;
  if (kind === "conflict" && reason === ALREADY_OPEN_REASON) return "already-open";
  return kind === "conflict" || kind === "not-found" || reason === CLOSED_BRANCH_REASON ? "gone" : "unavailable";
}

export function shouldRetryRotation(failure: GymDisplayFailure): boolean {
  return failure === "unavailable";
}

export function failureRevokesDisplay(failure: GymDisplayFailure): boolean {
  return failure === "gone";
}

/** "gymdisplay-", the time and chance. */
export function newGymDisplayRequestKey(nowMs: number = Date.now(), random: () => number = Math.random): string {
  return `gymdisplay-${nowMs.toString(36)}-${random().toString(36).slice(2, 10)}`;
}
