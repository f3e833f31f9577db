/*
 * Decides what becomes of a missed visit request after each outcome. A raw failure is first sorted
 * into a class by classifyMissedVisitFailure; missedVisitAttemptToKeep then combines that class
 * with the held state and gives the next attempt, or null to let it go. An attempt carries the
 * request key and the exact values sent, so that a retry can repeat them, and the matching
 * functions tell whether a draft still says the same. Nothing is stored or changed in place here:
 * callers have to keep what is returned.
 */
import { readFailure } from "@/api/read-failure";
import type { RefusalOf } from "@/contracts/contract";
import { arrivalOf, type MissedVisitDraft, type MissedVisitInput } from "./missed-visit-rules";

/**
 * A recording that is held so that exactly the same request can be sent again:
 *   pending     sent, no answer yet
 *   retryable   refused for the moment
 *   ambiguous   may have been recorded; no later refusal drops it, only a success or a new recording
 *   quarantined may have been recorded, but under another staff assignment: no retry is offered
 */
export type MissedVisitAttempt = Omit<MissedVisitInput, "memberId"> & { state: "pending" | "retryable" | "ambiguous" | "quarantined" };

export type MissedVisitFailureClass =
  | "unauthorized"
  | "forbidden"
  | "not-found"
  | "rate-limited"
  | "assignment-changed"
  | "member-inactive-at-arrival"
  | "key-conflict"
  | "unavailable"
  | "arrival-window"
  | "arrival-future"
  | "invalid-branch"
  | "bad-request";

/**
 * The Record type demands a text for each class, so a class added above does not compile until it
 * has one here.
 */
export const missedVisitFailureCopy: Record<MissedVisitFailureClass, string> = {
  unauthorized: "Your session has ended. Sign in again to record this missed visit.",
  forbidden: "This account cannot record missed visits at that branch. Ask an owner for the retrospective permission.",
  "assignment-changed": "Your staff assignment at this gym changed, so no visit was recorded. Start a new recording to try again.",
  "key-conflict": "This recording request conflicts with an earlier one, so no visit was recorded. Start a new recording to try again.",
  "invalid-branch": "That branch is not available for missed visits at this gym. Choose another branch.",
  "arrival-window": "Missed visits can be recorded for the past 7 days only. Check the date and time.",
  "arrival-future": "The arrival time cannot be in the future. Check the date and time.",
  "member-inactive-at-arrival": "This member was not active at that time, so the visit was not recorded.",
  "bad-request": "The server refused this missed visit. Check the date and time and try again.",
  "not-found": "That member was not found in this gym.",
  "rate-limited": "The server is rate limiting requests. Wait, then retry the same recording.",
  unavailable: "Tovrek could not confirm whether the visit was recorded. Retry the same recording so it cannot be added twice.",
};

export const missedVisitAmbiguousCopy =
  "The first request may already have recorded this visit. Retrying sends the same request, so it cannot add a second visit for it.";
export const missedVisitQuarantineCopy =
  "Your staff assignment changed after the first request, so Retry is not offered. The first request may already have recorded a visit. Check the visit list before starting a new recording.";
export const missedVisitRetryUnavailableCopy =
  "This branch is no longer available for missed visits, so the held recording cannot be retried. The first request may already have recorded a visit. Check the visit list before starting a new recording.";
export const missedVisitRecordedCopy = "Missed visit · recorded after the fact";

export function startMissedVisitAttempt({ requestKey, branchId, arrivedAt, reason, expectedAssignmentId }: MissedVisitInput): MissedVisitAttempt {
  // The fields are picked by name so that memberId stays out of the attempt; a caller that sends
  // it again has to supply the member.
  return { requestKey, branchId, arrivedAt, reason, expectedAssignmentId, state: "pending" };
}

/** What is held after an outcome; null when nothing is. */
export function missedVisitAttemptToKeep(attempt: MissedVisitAttempt, outcome: MissedVisitFailureClass | "recorded"): MissedVisitAttempt | null {
  // Success comes before the checks of the state, so it releases even a quarantined attempt.
  if (outcome === "recorded") return null;
  if (attempt.state === "quarantined") return attempt;
  // A refusal of the retry says nothing about the first request, so "forbidden" leaves an
  // ambiguous attempt as it is. A changed assignment quarantines it, since the held request still
  // names the old one.
  if (attempt.state === "ambiguous") return outcome === "assignment-changed" ? { ...attempt, state: "quarantined" } : attempt;
  // Pending and retryable attempts get this far. Without an answer the visit may exist, so the key
  // must be kept.
  if (outcome === "unavailable") return { ...attempt, state: "ambiguous" };
  // A refusal for the rate keeps the key for another try. Other refusals settle the matter:
  // pending with "forbidden" gives null.
  return outcome === "rate-limited" ? { ...attempt, state: "retryable" } : null;
}

export function missedVisitAttemptAfterFailure(attempt: MissedVisitAttempt, failure: MissedVisitFailureClass): MissedVisitAttempt | null {
  return missedVisitAttemptToKeep(attempt, failure);
}

/** The form may have been left while the request was under way. */
export function restoredMissedVisitAttempt(attempt: MissedVisitAttempt): MissedVisitAttempt {
  return attempt.state === "pending" ? { ...attempt, state: "ambiguous" } : attempt;
}

export function draftMatchesAttempt(attempt: MissedVisitAttempt, draft: MissedVisitDraft, timeZone: string): boolean {
  // The draft is trimmed and its wall clock turned into an instant first, because the attempt
  // holds the values as they were sent. " b " therefore matches a held "b".
  return attempt.branchId === draft.branchId.trim() && attempt.reason === draft.reason.trim() && attempt.arrivedAt === arrivalOf(draft, timeZone);
}

/** The held attempt, while the form still says the same. */
export function activeMissedVisitAttempt(held: MissedVisitAttempt | null | undefined, draft: MissedVisitDraft, timeZone: string): MissedVisitAttempt | null {
  return held && draftMatchesAttempt(held, draft, timeZone) ? held : null;
}

/** Whatever is no recognisable refusal is "unavailable", which keeps the request key. */
export function classifyMissedVisitFailure(failure: unknown): MissedVisitFailureClass {
  const { kind, reason } = readFailure<RefusalOf<"attendanceVisits.recordRetrospective">>(failure);
  switch (kind) {
    case "conflict":
      // Reasons are compared letter by letter with the contract's texts. One that is not listed
      // falls back to the general class of its kind: a conflict with "no entitlement" becomes
      // "key-conflict".
      if (reason === "staff assignment changed") return "assignment-changed";
      return reason === "member was not active at arrival" ? "member-inactive-at-arrival" : "key-conflict";
    case "invalid":
      if (reason === "arrival is outside the 7-day window") return "arrival-window";
      if (reason === "arrival must not be in the future") return "arrival-future";
      return reason === "invalid branch" ? "invalid-branch" : "bad-request";
    case "too-many":
      return "rate-limited";
    case "no-answer":
    // Neither kind tells whether the visit was written, so both must lead to "ambiguous" and not
    // to a dropped key.
    case "server":
      return "unavailable";
    default:
      // This compiles only while each kind left over is itself the name of a failure class.
      return kind;
  }
}
