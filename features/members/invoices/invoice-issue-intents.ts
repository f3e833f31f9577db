import { readFailure } from "@/api/read-failure";
import type { ApiClient } from "@/api/staff-api";
import type { RefusalOf } from "@/contracts/contract";

export type InvoiceIssueRequest = Parameters<ApiClient["membershipInvoices"]["issue"]>[0];

/** A request exactly as it was sent, for as long as nobody knows what came of it. */
export type FrozenInvoiceIssueIntent = { readonly payload: Readonly<InvoiceIssueRequest>; readonly mayHaveReachedServer: true };

/** Shared by all screens. A restart forgets them; the first invoice of a period has the same key even then. */
const frozenIntents = new Map<string, FrozenInvoiceIssueIntent>();

const ENDED_PERIOD_REJECTION: RefusalOf<"membershipInvoices.issue"> = "ended membership periods require an authorized exception reason";

export const canIssueInvoices = (role: string | null | undefined) => role === "owner";

/** The scope names the account and the gym. */
export function invoiceIssueIntentId(scope: string, membershipPeriodId: string, replacesInvoiceId?: string): string {
  return `${scope}:${membershipPeriodId}:${replacesInvoiceId ?? "new"}`;
}

/** Every phone uses the same key for the first invoice of a period, so that the server sees one request. */
export const firstInvoiceKey = (membershipPeriodId: string) => `membership-invoice:${membershipPeriodId}`;

export function frozenInvoiceIssueIntent(payload: InvoiceIssueRequest): FrozenInvoiceIssueIntent {
  return Object.freeze({ payload: Object.freeze({ ...payload }), mayHaveReachedServer: true });
}

export function freezeInvoiceIssueIntent(intentId: string, payload: InvoiceIssueRequest): FrozenInvoiceIssueIntent {
  const intent = frozenInvoiceIssueIntent(payload);
  frozenIntents.set(intentId, intent);
  return intent;
}

export const readFrozenInvoiceIssueIntent = (intentId: string) => frozenIntents.get(intentId);

export function clearFrozenInvoiceIssueIntent(intentId: string): void {
  frozenIntents.delete(intentId);
}

export function resetFrozenInvoiceIssueIntents(): void {
  frozenIntents.clear();
}

type EndedReasonQuestion = { periodStatus: string; pendingReasonPeriodId: string | null; membershipPeriodId: string };

/** Whether the request may carry a reason for an ended period, which only the server may know to have ended. */
export function canIncludeEndedReason({ periodStatus, pendingReasonPeriodId, membershipPeriodId }: EndedReasonQuestion): boolean {
  return periodStatus === "ended" || pendingReasonPeriodId === membershipPeriodId;
}

type InvoiceIssueDraft = {
  frozen: FrozenInvoiceIssueIntent | undefined;
  membershipPeriodId: string;
  requestKey: string;
  replacesInvoiceId?: string;
  canAddEndedReason: boolean;
  /** The period that the typed reason belongs to. */
  reasonScope: string | null;
  reason: string;
};

/** The request to send: a frozen one as it was; null when the period needs a reason and has none. */
export function resolveInvoiceIssueIntent(draft: InvoiceIssueDraft): Readonly<InvoiceIssueRequest> | null {
  const { frozen, membershipPeriodId, requestKey, replacesInvoiceId, canAddEndedReason, reasonScope } = draft;
  if (frozen) return frozen.payload;
  const request = { membershipPeriodId, requestKey, ...(replacesInvoiceId && { replacesInvoiceId }) };
  if (!canAddEndedReason) return request;
  const reason = reasonScope === membershipPeriodId ? draft.reason.trim() : "";
  return reason ? { ...request, endedPeriodExceptionReason: reason } : null;
}

/** Nothing was issued, and the next request must carry a reason. */
export function isDefinitiveEndedPeriodRejection(error: unknown): boolean {
  const { kind, reason } = readFailure(error);
  return kind === "conflict" && reason === ENDED_PERIOD_REJECTION;
}

const UNCONFIRMED = "Invoice issuance could not be confirmed. Retry status before trying again.";

const REASONS: readonly [reason: RefusalOf<"membershipInvoices.issue">, copy: string][] = [
  ["member must have a home branch before invoicing", "Assign a home branch to this member before issuing an invoice."],
  ["membership plan is not currently offered", "This plan has no currently offered price. Update its offered price before issuing an invoice."],
  ["membership plan must have a positive price to invoice", "This plan needs an offered price greater than zero before it can be invoiced."],
  ["archived members cannot receive new invoices", "Archived members cannot receive new invoices."],
];

export function invoiceIssueFailureCopy(error: unknown): string {
  const { kind, reason } = readFailure(error);
  const known = REASONS.find(([named]) => named === reason);
  if (known) return known[1];
  if (kind === "unauthorized") return "Your session needs to be refreshed before issuing an invoice.";
  return kind === "forbidden" ? "You are no longer authorized to issue invoices for this gym." : UNCONFIRMED;
}

export type InvoiceFailureKind = "network" | "unauthorized" | "forbidden" | "not-found" | "invalid" | "server";

export function invoiceFailureKind(error: unknown): InvoiceFailureKind {
  const { kind } = readFailure(error);
  if (kind === "no-answer") return "network";
  return kind === "conflict" || kind === "too-many" ? "server" : kind;
}

export function isInvoiceAccessFailure(kind: string): boolean {
  return kind === "unauthorized" || kind === "forbidden" || kind === "business-selection-required";
}
