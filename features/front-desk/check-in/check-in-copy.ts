/*
 * Holds the sentences staff read when a check-in is not simply recorded, split by the question the
 * server was asked. A refused recording finds its text in a record keyed by failure kind, while a
 * failed resolution goes through a switch with a fallback. The two stay apart because a refusal to
 * record is a definite answer, whereas a failed resolution leaves the earlier attempt open.
 */
import { OFFLINE_SAVED_COPY } from "@/data/outbox/outbox";
import type { CheckInFailureKind } from "./failure-kind";

export const NOT_CONFIRMED_TITLE = "Check-in not confirmed";
export const RESOLVING_COPY = "Checking whether the saved check-in was recorded.";
export const ATTEMPT_NOT_SAVED_COPY = "This device could not save the attempt safely, so no visit was sent. Try again before continuing.";
/**
 * The shared offline sentence comes first, and the line break sets it off from what holds for
 * check-ins alone.
 */
export const KEPT_COPY = `${OFFLINE_SAVED_COPY}\nThe visit is recorded at the real tap time when it sends. A refusal from the server appears under Needs attention.`;
export const NOT_RECORDED_COPY = "No visit was recorded. Try again from this member's check-in.";
export const NOT_QUEUED_COPY = "This phone could not save the check-in. Retry the same saved attempt.";
export const KEY_NOT_CLEARED_COPY =
  "The server rejected this attempt, but secure storage could not clear its key. Resolve the saved attempt before continuing.";
export const OTHER_VISIT_COPY =
  "The saved request key is attached to a different visit. Do not retry or replace it; ask an owner to inspect the visit history.";
export const BRANCH_GONE_COPY = "No visit was recorded, and the saved branch is no longer available. Choose an available branch to start a new attempt.";
export const MEMBER_ARCHIVED_COPY = "No visit was recorded, and this member is archived. Return to member details.";
export const REARMED_COPY = "No visit with this request key exists for this member. The assignment is refreshed; retry the same attempt and key.";

/** After the server refused to record. */
export const recordFailureCopy: Record<Exclude<CheckInFailureKind, "unavailable">, string> = {
  unauthorized: "Your staff session ended. The saved key is retained for the same attempt after sign-in.",
  forbidden: "This account cannot record visits at the selected gym. The saved key is retained in case the same attempt can be retried later.",
  conflict: "The server rejected the assignment fence. Resolving the saved key before any retry.",
  "rate-limited": "The server is rate limiting requests. Wait, then retry the same saved attempt.",
  "bad-request": "The server rejected this request without recording a visit. Refresh member and branch data before starting again.",
  "not-found": "The member could not be found, so no visit was recorded. Refresh member and branch data before starting again.",
};

/** After the server could not say what became of a saved attempt. */
export function resolveFailureCopy(kind: CheckInFailureKind): string {
  // A refusal here concerns the question, not the visit. In recordFailureCopy "not-found" means
  // that no visit was recorded; here it means only that the attempt could not be resolved, so its
  // key has to be kept.
  switch (kind) {
    case "unauthorized":
      return "Your staff session ended. Sign in again, then resolve this saved attempt before retrying.";
    case "forbidden":
      return "This account cannot resolve the saved attempt at the selected gym. Return to member details or contact an owner.";
    case "not-found":
      return "The server could not resolve this saved attempt. Keep its key and retry resolution after the API is available.";
    // Takes "conflict", "bad-request", "rate-limited" and "unavailable" together: none of them
    // tells what became of the visit, so the text warns against starting another. A kind added to
    // CheckInFailureKind would land here without a type error, whereas recordFailureCopy would not
    // compile until it had an entry for it.
    default:
      return "The server could not safely resolve this attempt. Keep it saved and retry resolution; do not start another visit.";
  }
}
