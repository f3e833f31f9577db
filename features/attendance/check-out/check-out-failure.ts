/*
 * Sorts the errors of a check-out request into eight kinds and holds the text shown for each.
 * useCheckOut classifies the error first and then asks whether the kind is ambiguous. While the
 * control is shown, an ambiguous kind leads to an offline save or a retry under the same key, and
 * a definite one clears the saved attempt.
 */
import { type FailureKind, readFailure } from "@/api/read-failure";
import { newRequestKey } from "@/api/request-key";

/** "unavailable" alone leaves open whether the visit was checked out; the others are definite answers. */
export type CheckOutFailureKind =
  "unauthorized" | "forbidden" | "already-checked-out" | "visit-not-found" | "key-conflict" | "bad-request" | "rate-limited" | "unavailable";

export const checkOutFailureCopy: Record<CheckOutFailureKind, string> = {
  unauthorized: "Your staff session ended. Sign in again before checking this visit out.",
  forbidden: "This account cannot check out visits at this branch. Ask an owner for the check-out permission.",
  "already-checked-out": "This visit was already checked out. Its check-out time is shown in the visit list.",
  "visit-not-found": "This visit was not found at this gym, so nothing was checked out.",
  "key-conflict": "This check-out request conflicts with an earlier one, so nothing was checked out. Reopen the member and try again.",
  "bad-request": "The server refused this check-out. Reload the member before trying again.",
  "rate-limited": "The server is rate limiting requests. Wait, then retry the same check-out.",
  unavailable: "We could not confirm whether this visit was checked out. Retry the same check-out; its saved request key cannot check out a second visit.",
};

export function newCheckOutRequestKey(): string {
  return newRequestKey("checkout");
}

export function isAmbiguousCheckOutFailure(kind: CheckOutFailureKind): boolean {
  return kind === "unavailable";
}

/**
 * No answer and a server error both become "unavailable", since neither tells whether the
 * check-out was applied. The Record type makes an unmapped FailureKind a type error.
 */
const KINDS: Record<FailureKind, CheckOutFailureKind> = {
  unauthorized: "unauthorized",
  forbidden: "forbidden",
  conflict: "key-conflict",
  "not-found": "visit-not-found",
  invalid: "bad-request",
  "too-many": "rate-limited",
  "no-answer": "unavailable",
  server: "unavailable",
};

export function classifyCheckOutFailure(error: unknown): CheckOutFailureKind {
  const { kind, reason } = readFailure(error);
  // Two cases share the conflict kind, so the reason text decides: "The visit is Already Checked
  // Out." gives "already-checked-out", a conflict without that phrase "key-conflict". In other
  // kinds the phrase changes nothing.
  return kind === "conflict" && /already checked out/i.test(reason) ? "already-checked-out" : KINDS[kind];
}
