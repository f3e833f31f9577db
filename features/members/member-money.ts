import type { MemberInvoice, MemberPaymentPage } from "@/features/members/record/member-record";
import { minorToMajor } from "@/ui/text/money-format";
import { paymentMethodLabel } from "@/ui/text/payment-methods";
import type { StatusTone } from "@/ui/theme/theme";
import { compareTexts } from "./member-labels";

export type MemberPayment = MemberPaymentPage["payments"][number];
export type MemberInvoicePaymentState = "paid" | "outstanding" | "voided";

/** How many entries of the payment history a member's record asks for. */
export const PAYMENT_HISTORY_LIMIT = 50;

export const memberPaymentHistoryLabels: Record<MemberPayment["status"], string> = {
  pending: "Pending",
  confirmed: "Confirmed",
  resolved: "Resolved",
  voided: "Voided",
};

export const memberPaymentHistoryTones: Record<MemberPayment["status"], StatusTone> = {
  pending: "warning",
  confirmed: "success",
  resolved: "neutral",
  voided: "neutral",
};

export const memberPaymentStateLabels: Record<MemberInvoicePaymentState, string> = { paid: "Paid", outstanding: "Outstanding", voided: "Voided" };

export const memberPaymentStateTones: Record<MemberInvoicePaymentState, StatusTone> = { paid: "success", outstanding: "warning", voided: "neutral" };

export const memberPaymentMethodLabel = paymentMethodLabel;

/** Whole units, as the phone's own locale groups them; only rupees have their sign. */
export function formatMoney(amountMinor: number, currency: string): string {
  // Engines round halves differently, so nothing is left for them to round.
  const whole = Math.round(Math.abs(minorToMajor(amountMinor, currency))) * Math.sign(amountMinor);
  const number = new Intl.NumberFormat(undefined, { maximumFractionDigits: 0 }).format(whole);
  return currency === "INR" ? `₹${number}` : number;
}

/** The newest first. */
export function sortMemberPayments<Payment extends Pick<MemberPayment, "occurredAt" | "paymentId" | "reportId">>(rows: readonly Payment[]): Payment[] {
  const idOf = ({ paymentId, reportId }: Payment) => paymentId ?? reportId;
  return [...rows].sort((a, b) => compareTexts(b.occurredAt, a.occurredAt) || compareTexts(idOf(b), idOf(a)));
}

/** Amounts of every currency are added together. */
export function confirmedTotal(rows: readonly Pick<MemberPayment, "status" | "amountMinor">[]): number {
  return rows.reduce((total, { status, amountMinor }) => (status === "confirmed" ? total + amountMinor : total), 0);
}

export function filterMemberInvoices<Invoice extends Pick<MemberInvoice, "memberId">>(invoices: readonly Invoice[], memberId: string): Invoice[] {
  return invoices.filter((invoice) => invoice.memberId === memberId);
}

/** The newest first; of those issued in the same instant, the smaller id. */
export function sortMemberInvoices<Invoice extends Pick<MemberInvoice, "id" | "issuedAt">>(invoices: readonly Invoice[]): Invoice[] {
  return [...invoices].sort((a, b) => compareTexts(b.issuedAt, a.issuedAt) || compareTexts(a.id, b.id));
}

export function memberInvoicePaymentState({
  status,
  outstandingAmountMinor,
}: Pick<MemberInvoice, "status" | "outstandingAmountMinor">): MemberInvoicePaymentState {
  if (status === "voided") return "voided";
  return outstandingAmountMinor > 0 ? "outstanding" : "paid";
}
