import type { CurrencyCode } from "@/contracts/fields/currency-codes";
import type { PaymentEndpointKind, RecordedPaymentMethod } from "@/contracts/payments/payment-methods";
import { recordKind } from "@/server/store/record-kind";
import type { Records } from "@/server/store/records";
import { totalOf } from "@/server/store/sums";

/** What a member says they paid. It settles nothing until the money is confirmed. */
export type PaymentReport = {
  id: string;
  acknowledgementReference: string;
  memberId: string;
  receivingBranchId: string;
  amountMinor: number;
  /** The part that confirmations have settled; the rest still waits. */
  confirmedAmountMinor: number;
  currency: CurrencyCode;
  method: RecordedPaymentMethod;
  reportedMoneyAt: string | null;
  reportedExternalReference: string | null;
  reportedByAssignmentId: string;
  reportedAt: string;
  status: "pending" | "partially_confirmed" | "resolved" | "not_paid" | "duplicate";
};

export type PaymentEvidence = {
  evidenceKind: "bank_record" | "merchant_record" | "terminal_record" | null;
  evidenceReference: string | null;
  receivingEndpointId: string | null;
  externalReference: string | null;
};

/** Verified money, with its receipt. Names stand as they were when the receipt was issued. */
export type Payment = PaymentEvidence & {
  id: string;
  reportId: string;
  memberId: string;
  memberNumber: string;
  memberName: string;
  receivingBranchId: string;
  receivingBranchName: string;
  reportedPortionMinor: number;
  amountMinor: number;
  retainedAdvanceMinor: number;
  currency: CurrencyCode;
  method: RecordedPaymentMethod;
  actualMoneyAt: string | null;
  recordedAt: string;
  verifiedByAssignmentId: string;
  receiptId: string;
  receiptReference: string;
};

/** The part of a payment that settles one invoice. */
type PaymentAllocation = {
  id: string;
  paymentId: string;
  invoiceId: string;
  invoiceReference: string;
  invoiceAmountMinor: number;
  outstandingBeforeMinor: number;
  amountMinor: number;
};

export type PaymentResolution = {
  id: string;
  reportId: string;
  outcome: "not_paid" | "duplicate";
  reason: string;
  evidenceReference: string | null;
  evidenceKind: "failed" | "cancelled" | "not_sent" | null;
  duplicateOfReportId: string | null;
  recordedByAssignmentId: string;
  recordedAt: string;
};

type PaymentFollowUp = {
  id: string;
  reportId: string;
  note: string;
  nextFollowUpOn: string | null;
  recordedByAssignmentId: string;
  recordedAt: string;
};

/** An account or terminal at which other money than cash arrives. */
export type PaymentEndpoint = {
  id: string;
  kind: PaymentEndpointKind;
  identityFingerprint: string;
  label: string;
  /** Null serves every active branch. */
  branchIds: readonly string[] | null;
  createdAt: string;
};

export const paymentReports = recordKind<PaymentReport>("paymentReports", {
  indexes: ["memberId"],
  days: ["reportedMoneyAt", "reportedAt"],
  feeds: { paymentReport: "id" },
});
export const payments = recordKind<Payment>("payments", { indexes: ["reportId", "memberId"], days: ["actualMoneyAt"] });
/** Payments that the service's own staff took back: a member's history still names them, and they count nowhere. */
export const voidedPayments = recordKind<Payment>("voidedPayments", { indexes: ["reportId"] });
export const paymentAllocations = recordKind<PaymentAllocation>("paymentAllocations", { indexes: ["paymentId", "invoiceId"] });
export const paymentResolutions = recordKind<PaymentResolution>("paymentResolutions", { indexes: ["reportId", "duplicateOfReportId"] });
export const paymentFollowUps = recordKind<PaymentFollowUp>("paymentFollowUps", { indexes: ["reportId"] });
export const paymentEndpoints = recordKind<PaymentEndpoint>("paymentEndpoints");

/** An open report still waits for money or for somebody's decision. */
export function isOpenReport({ status }: PaymentReport): boolean {
  return status === "pending" || status === "partially_confirmed";
}

/** What confirmed payments have settled of an invoice. */
export function confirmedAmount(records: Records, invoiceId: string): number {
  return totalOf(records.where(paymentAllocations, { invoiceId }));
}

/** The same of every invoice that has any. */
export function confirmedAmounts(records: Records): Map<string, number> {
  const amounts = new Map<string, number>();
  for (const { invoiceId, amountMinor } of records.all(paymentAllocations)) amounts.set(invoiceId, (amounts.get(invoiceId) ?? 0) + amountMinor);
  return amounts;
}
