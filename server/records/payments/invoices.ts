import type { InferOutput } from "valibot";
import type { membershipInvoiceOutput } from "@/contracts/payments/membership-invoices";
import { recordKind } from "@/server/store/record-kind";
import type { Records } from "@/server/store/records";
import { confirmedAmount } from "./payments";

/** What a member owes for one membership period. Plan and dates stand as they were when it was issued. */
export type Invoice = Omit<InferOutput<typeof membershipInvoiceOutput>, "referenceKind" | "memberNumber" | "memberName" | "branchName"> & {
  planId: string | null;
  planLabel: string | null;
  issuedByAssignmentId: string;
  /** Why it was issued although the period had ended. */
  endedPeriodExceptionReason: string | null;
};

export const invoices = recordKind<Invoice>("invoices", { indexes: ["membershipPeriodId", "memberId"] });

/** What is still owed; a voided invoice is owed by nobody. */
export function outstandingAmount(records: Records, invoice: Invoice): number {
  return invoice.status === "voided" ? 0 : invoice.amountMinor - confirmedAmount(records, invoice.id);
}
