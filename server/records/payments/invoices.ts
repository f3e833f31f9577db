import type { CurrencyCode } from "@/contracts/fields/currency-codes";
import type { PlanKind } from "@/contracts/members/membership-plan-lists";
import { recordKind } from "@/server/store/record-kind";
import type { Records } from "@/server/store/records";
import { confirmedAmount } from "./payments";

/** What a member owes for one membership period. Plan and dates stand as they were when it was issued. */
export type Invoice = {
  id: string;
  invoiceReference: string;
  membershipPeriodId: string;
  memberId: string;
  branchId: string;
  planKind: PlanKind;
  planId: string | null;
  planLabel: string | null;
  periodStartDate: string;
  periodLastValidDate: string;
  amountMinor: number;
  currency: CurrencyCode;
  issuedAt: string;
  issuedByAssignmentId: string;
  /** Why it was issued although the period had ended. */
  endedPeriodExceptionReason: string | null;
  status: "active" | "voided";
  voidedAt: string | null;
  voidedByAssignmentId: string | null;
  voidReason: string | null;
  replacesInvoiceId: string | null;
  replacementInvoiceId: string | null;
};

export const invoices = recordKind<Invoice>("invoices", { indexes: ["membershipPeriodId", "memberId"] });

/** What is still owed; a voided invoice is owed by nobody. */
export function outstandingAmount(records: Records, invoice: Invoice): number {
  return invoice.status === "voided" ? 0 : invoice.amountMinor - confirmedAmount(records, invoice.id);
}
