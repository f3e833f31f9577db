/*
 * Keeps the wording for the display's phases and failures in two tables. Both are typed over the
 * full union, so a new phase or failure does not compile until it has its text here.
 */
import type { GymDisplayFailure, GymDisplayPhase } from "./gym-display-rules";

export const gymDisplayPhaseCopy: Record<GymDisplayPhase, string> = {
  idle: "Display is off. Pick a branch and open the gym QR for reception.",
  opening: "Opening the gym display…",
  showing: "Live. Members scan this code with the member app.",
  refreshing: "Rotating the code…",
  unreachable: "Connection lost. The last code may have expired.",
  "already-open": "This branch already shows a display somewhere else. Nothing was opened here.",
  closed: "Display is closed. Open it again to show a new code.",
};

/**
 * `phase` is the one the reducer enters after that failure, so the two must change together.
 * `retryable` and `signIn` decide which buttons the stage adds under the message.
 */
export type GymDisplayNotice = { phase: GymDisplayPhase; message: string; retryable: boolean; signIn: boolean };

/**
 * Only "unavailable" is retryable, in step with `shouldRetryRotation`. A retry cannot mend lost
 * access, so those two failures offer signing in instead.
 */
const NOTICES: Record<GymDisplayFailure, GymDisplayNotice> = {
  gone: { phase: "closed", message: "The display closed. Open it again to show a new code.", retryable: false, signIn: false },
  forbidden: {
    phase: "unreachable",
    message: "Your staff access changed. Sign in again before opening the display.",
    retryable: false,
    signIn: true,
  },
  unauthorized: { phase: "unreachable", message: "Your staff session ended. Sign in again to continue.", retryable: false, signIn: true },
  "already-open": {
    phase: "already-open",
    message:
      "A display is already open for this branch on another device or session. Close it there, or ask an owner to close it from the dashboard Attendance page.",
    retryable: false,
    signIn: false,
  },
  unavailable: { phase: "unreachable", message: "The display is unreachable. Check the connection and retry.", retryable: true, signIn: false },
};

/**
 * Returns the shared entry itself, not a copy: `useFailureNotice` compares notices by identity and
 * relies on this.
 */
export function failureNotice(failure: GymDisplayFailure): GymDisplayNotice {
  return NOTICES[failure];
}
