import type { InferOutput } from "valibot";
import type { membershipPaymentFollowUpOutput } from "@/contracts/payments/membership-payment-follow-ups";
import type { membershipPaymentResolutionEvent } from "@/contracts/payments/membership-payment-resolutions";
import type {
  membershipPaymentConfirmInput,
  membershipPaymentConfirmOutput,
  membershipPaymentEndpointOutput,
  membershipPaymentReportInputOutput,
} from "@/contracts/payments/membership-payments";
import { recordKind } from "@/server/store/record-kind";
import type { Records } from "@/server/store/records";
import { totalOf } from "@/server/store/sums";

/** What a member says they paid. It settles nothing until the money is confirmed. */
export type PaymentReport = Omit<
  InferOutput<typeof membershipPaymentReportInputOutput>,
  "memberNumber" | "memberName" | "receivingBranchName" | "remainingAmountMinor" | "referenceKind"
> & { reportedByAssignmentId: string };

export type PaymentEvidence = Pick<
  InferOutput<typeof membershipPaymentConfirmInput>,
  "evidenceKind" | "evidenceReference" | "receivingEndpointId" | "externalReference"
>;

type Confirmation = InferOutput<typeof membershipPaymentConfirmOutput>;

/** Verified money, with its receipt. Names stand as they were when the receipt was issued. */
export type Payment = PaymentEvidence &
  Pick<Confirmation, "reportId" | "reportedPortionMinor"> &
  Omit<Confirmation["receipt"]["snapshot"], "verifiedAt" | "allocations" | "retainedAdvanceMinor"> & {
    id: string;
    verifiedByAssignmentId: string;
    receiptId: string;
    receiptReference: string;
    /** What the advance has paid of the member's dues from the books that the gym kept before; most payments have none of it. */
    earlierDuesMinor?: number;
  };

/** The part of a payment that settles one invoice. */
type PaymentAllocation = Omit<Confirmation["allocations"][number], "currency"> & {
  id: string;
  /** Or the opening balance, where the member had paid ahead by the books that the gym kept before. */
  paymentId: string;
  /** The invoice came after the payment and took what was kept as an advance. */
  fromAdvance?: true;
};

export type PaymentResolution = Omit<InferOutput<typeof membershipPaymentResolutionEvent>, "duplicateOfAcknowledgementReference">;

type PaymentFollowUp = InferOutput<typeof membershipPaymentFollowUpOutput>["followUp"];

/** An account or terminal at which other money than cash arrives. */
export type PaymentEndpoint = Pick<InferOutput<typeof membershipPaymentEndpointOutput>, "id" | "kind" | "label" | "createdAt">;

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

/** What is left of a payment for its member's next invoices. */
export function unusedAdvance(records: Records, { id: paymentId, amountMinor, earlierDuesMinor = 0 }: Payment): number {
  return amountMinor - earlierDuesMinor - totalOf(records.where(paymentAllocations, { paymentId }));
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
