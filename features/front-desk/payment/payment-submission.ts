import { readFailure } from "@/api/read-failure";
import type { RefusalOf } from "@/contracts/contract";
import type { PaymentReportInput } from "./payment-report";

/**
 * One report's way to the server:
 *   editing       nothing is under way
 *   sending       one request is; edits wait for its answer
 *   confirm-retry the report may have been saved: only the same request under the same key may follow, or a new report
 *   saved         the server confirmed it
 * Once a report was unclear, no later refusal makes it editable again.
 */
export type PaymentSubmissionState =
  | { status: "editing" }
  | { status: "sending"; requestKey: string; wasAmbiguous: boolean }
  | { status: "confirm-retry"; requestKey: string }
  | { status: "saved" };

export type PaymentSubmissionEvent =
  { type: "submit"; requestKey: string } | { type: "failed"; kind: PaymentFailureKind } | { type: "saved" } | { type: "edit" };

export type PaymentFailureKind =
  "unauthorized" | "forbidden" | "business-selection-required" | "not-found" | "duplicate" | "archived-member" | "invalid" | "network" | "server";

/** What the screen shows of a report that is held. */
export type PaymentAttemptSummary = { memberLabel: string; branchName: string; amountMinor: number; currency: string; method: string };

export type PaymentAttempt = {
  requestKey: string;
  input: PaymentReportInput;
  summary: PaymentAttemptSummary;
  /** The first request may have been saved. */
  wasAmbiguous: boolean;
};

/** Sent to the state machine when the phone refuses to queue a report. */
export const OFFLINE_GATE_DISPATCH_KIND = "network";

export const ambiguousPaymentCopy =
  "We could not confirm whether this was saved. Retrying sends the same request, so it cannot add a second record. The fields stay as entered until the server answers.";

export const paymentReportFailureCopy: Record<PaymentFailureKind | "offline-method" | "member-waits" | "not-stored", string> = {
  unauthorized: "Your session has ended. Sign in again to continue.",
  forbidden: "You do not have payment access for this gym or branch. The server decides this, and it was not changed.",
  "business-selection-required": "Choose a gym before recording payments.",
  "not-found": "That member, branch, report or invoice could not be found.",
  duplicate: "The server rejected this as a duplicate or conflicting record. Review the existing records before trying again.",
  "archived-member": "This member is archived, so no payment report was recorded. Restore the member before recording payments.",
  invalid: "The server rejected these values. Check the fields and try again.",
  network: "The request may not have reached the server. Nothing is shown as saved until the server confirms it.",
  server: "The server could not finish this request. Nothing is shown as saved until the server confirms it.",
  "offline-method": "UPI, card terminal and bank transfer need internet. Record cash offline, or reconnect for the other methods.",
  "member-waits": "This new member waits on this phone to be sent. Record cash now, or try again once they are.",
  "not-stored": "This phone could not note the payment safely, so nothing was sent. Try again.",
};

export const startPaymentSubmission = (): PaymentSubmissionState => ({ status: "editing" });

export function paymentSubmissionReducer(state: PaymentSubmissionState, event: PaymentSubmissionEvent): PaymentSubmissionState {
  switch (event.type) {
    case "submit":
      if (state.status === "editing") return { status: "sending", requestKey: event.requestKey, wasAmbiguous: false };
      if (state.status === "confirm-retry") return { status: "sending", requestKey: state.requestKey, wasAmbiguous: true };
      return state;
    case "failed":
      if (state.status !== "sending") return state;
      return state.wasAmbiguous || isAmbiguousPaymentFailure(event.kind) ? { status: "confirm-retry", requestKey: state.requestKey } : startPaymentSubmission();
    case "saved":
      return state.status === "sending" ? { status: "saved" } : state;
    case "edit":
      return state.status === "sending" ? state : startPaymentSubmission();
  }
}

export function canStartFirstSubmit(state: PaymentSubmissionState, attempt?: PaymentAttempt | null): boolean {
  return state.status === "editing" && !attempt?.wasAmbiguous;
}

export function startPaymentAttempt(requestKey: string, input: PaymentReportInput, summary: PaymentAttemptSummary, wasAmbiguous = false): PaymentAttempt {
  return { requestKey, input, summary, wasAmbiguous };
}

/** The request as it was first sent, whatever the fields say now. */
export function frozenPaymentReportInput({ input, requestKey }: PaymentAttempt): PaymentReportInput & { requestKey: string } {
  return { ...input, requestKey };
}

/** A refusal drops the attempt, unless an earlier request may have been saved. */
export function paymentAttemptAfterFailure(attempt: PaymentAttempt, kind: PaymentFailureKind): PaymentAttempt | null {
  if (isAmbiguousPaymentFailure(kind)) return restoredPaymentAttempt(attempt);
  return attempt.wasAmbiguous ? attempt : null;
}

export function paymentAttemptToKeep(attempt: PaymentAttempt, outcome: PaymentFailureKind | "saved"): PaymentAttempt | null {
  return outcome === "saved" ? null : paymentAttemptAfterFailure(attempt, outcome);
}

/** Nobody knows what became of an attempt that its screen left behind. */
export function restoredPaymentAttempt(attempt: PaymentAttempt): PaymentAttempt {
  return { ...attempt, wasAmbiguous: true };
}

/** For a report that got no answer and may not be queued either: it stays, to be sent again as it is. */
export function offlineGateNetworkFailure<Failure>(
  attempt: PaymentAttempt,
  failure: Failure,
): { keep: PaymentAttempt; reducerKind: typeof OFFLINE_GATE_DISPATCH_KIND; failure: Failure } {
  return { keep: restoredPaymentAttempt(attempt), reducerKind: OFFLINE_GATE_DISPATCH_KIND, failure };
}

export function isAmbiguousPaymentFailure(kind: PaymentFailureKind): boolean {
  return kind === "network" || kind === "server";
}

/** Only a lost answer is "network" and leads into the offline queue. */
export function mapPaymentFailure(failure: unknown): PaymentFailureKind {
  const { kind, reason } = readFailure<RefusalOf<"membershipPayments.report">>(failure);
  switch (kind) {
    case "no-answer":
      return "network";
    case "forbidden":
      return reason === "business selection required" ? "business-selection-required" : "forbidden";
    case "conflict":
      return reason.toLowerCase().includes("archiv") ? "archived-member" : "duplicate";
    case "too-many":
      return "server";
    default:
      return kind;
  }
}

/** The server's reason, where it helps staff. */
export function serverDetailFor(kind: PaymentFailureKind, failure: unknown): string | undefined {
  const explains = kind === "invalid" || kind === "duplicate" || kind === "archived-member" || kind === "not-found";
  return (explains && readFailure(failure).reason) || undefined;
}
