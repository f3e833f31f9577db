/*
 * Writes reports, payments and the allocations that tie money to invoices. A verified payment is
 * checked in full first; then its advance pays the member's earlier dues, the payment is stored,
 * the named invoices are settled and the report moves on. Last, the member's other active invoices
 * draw on whatever is paid ahead. Opening balances and payments can both be the source of an
 * allocation, and nothing is kept in memory between calls: the records hold all state.
 */
import type { CurrencyCode } from "@/contracts/fields/currency-codes";
import type { RecordedPaymentMethod } from "@/contracts/payments/payment-methods";
import { branches } from "@/server/records/gyms";
import { members } from "@/server/records/members/member";
import { notifyStaff } from "@/server/records/messages/staff-notification";
import { type Invoice, invoices, outstandingAmount } from "@/server/records/payments/invoices";
import { correctBalance, effectiveBalance, memberBalances, type OpeningBalance } from "@/server/records/payments/opening-balance";
import {
  type Payment,
  type PaymentEvidence,
  type PaymentReport,
  paymentAllocations,
  paymentReports,
  payments,
  unusedAdvance,
} from "@/server/records/payments/payments";
import { amountText } from "@/server/store/amount-text";
import type { Records } from "@/server/store/records";
import { nextReference } from "@/server/store/references";
import { refuse } from "@/server/store/refusal";
import { totalOf } from "@/server/store/sums";

/** Who writes, when and into which gym: a call, or the making of the sample gym at an earlier time. */
export type Writer = { records: Records; now: string; assignment: { id: string } };

type ReportedMoney = Pick<PaymentReport, "memberId" | "receivingBranchId" | "amountMinor" | "reportedMoneyAt" | "reportedExternalReference"> & {
  currency: CurrencyCode;
  method: RecordedPaymentMethod;
};

/**
 * The caller's money is spread first, so that the fields set here win over it. A new report starts
 * as pending with nothing confirmed, which is what `recordPayment` later adds to.
 */
export function recordReport(writer: Writer, money: ReportedMoney): PaymentReport {
  const { records, now, assignment } = writer;
  return records.put(paymentReports, {
    ...money,
    id: crypto.randomUUID(),
    acknowledgementReference: nextReference(records, "PAY"),
    confirmedAmountMinor: 0,
    reportedByAssignmentId: assignment.id,
    reportedAt: now,
    status: "pending",
  });
}

/**
 * `amountMinor` is all the money that was verified, and `reportedPortionMinor` is how much of the
 * report it covers. The first is split over invoices and the advance, the second only moves the
 * report on.
 */
type VerifiedMoney = PaymentEvidence & {
  reportedPortionMinor: number;
  amountMinor: number;
  retainedAdvanceMinor: number;
  actualMoneyAt: string | null;
  allocations: readonly { invoiceId: string; amountMinor: number }[];
};

/** Records money that was verified for a report: the payment with its receipt, what it settles, and what the report still waits for. */
export function recordPayment(writer: Writer, report: PaymentReport, { allocations, retainedAdvanceMinor, ...money }: VerifiedMoney): Payment {
  const { records, now, assignment } = writer;
  // For example, 100000 for an invoice and an advance of 50000 need a verified amount of 150000.
  if (totalOf(allocations) + retainedAdvanceMinor !== money.amountMinor) refuse(400, "The invoice amounts and the advance must add up to the verified amount.");
  // Each allocation is compared with the invoice's debt on its own, before any is stored. Two
  // entries of 600 for an invoice that owes 1000 would both pass, and together settle too much.
  if (new Set(allocations.map(({ invoiceId }) => invoiceId)).size < allocations.length) refuse(400, "Each invoice can be named only once.");
  // All invoices are checked before the first write of this function, and each is kept beside its
  // amount for the settling below.
  const settledInvoices = allocations.map((allocation) => ({ ...allocation, invoice: payableInvoice(records, report, allocation) }));

  const member = records.need(members, report.memberId, "This member was not found.");
  // Drawn before the payment is stored, because the corrections of earlier dues name this receipt
  // as their reason.
  const receiptReference = nextReference(records, "RCP");
  // Member and branch names are copied into the payment as they are now. The earlier dues are
  // corrected while this object is built, thus before the payment is stored, and a sum of 0 is
  // left out as undefined.
  const payment = records.put(payments, {
    ...money,
    id: crypto.randomUUID(),
    reportId: report.id,
    memberId: member.id,
    memberNumber: member.memberNumber,
    memberName: member.displayName,
    receivingBranchId: report.receivingBranchId,
    receivingBranchName: records.need(branches, report.receivingBranchId, "This branch was not found.").name,
    currency: report.currency,
    method: report.method,
    recordedAt: now,
    verifiedByAssignmentId: assignment.id,
    receiptId: crypto.randomUUID(),
    receiptReference,
    earlierDuesMinor: payEarlierDues(writer, report, retainedAdvanceMinor, receiptReference) || undefined,
  });
  // Needs the stored payment, since each allocation refers to its id.
  for (const settled of settledInvoices) settleInvoice(records, { ...settled, paidBy: payment });
  const confirmedAmountMinor = report.confirmedAmountMinor + money.reportedPortionMinor;
  // With 150000 reported and 100000 confirmed before, a portion of 50000 makes the report
  // resolved, and one of 20000 leaves it partially confirmed.
  const status = confirmedAmountMinor === report.amountMinor ? "resolved" : "partially_confirmed";
  records.put(paymentReports, { ...report, confirmedAmountMinor, status });
  // Whoever confirmed the money may not have seen them. What staff keep beside an invoice that they named stays an advance.
  settleFromAdvances(writer, report, ({ id }) => allocations.every(({ invoiceId }) => invoiceId !== id));
  return payment;
}

/** What a member owes from before has no invoice, so that staff keep its payment as an advance. */
function payEarlierDues(writer: Writer, report: PaymentReport, advanceMinor: number, receiptReference: string): number {
  let left = advanceMinor;
  // Each balance gets what the ones before it left over. An advance of 500 against dues of 300 and
  // 400 clears the first, lowers the second to 200 and returns 500 as used.
  for (const balance of memberBalances(writer.records, "member_due", report)) left -= takeFromBalance(writer, balance, left, `Paid with ${receiptReference}`);
  return advanceMinor - left;
}

function takeFromBalance(writer: Writer, balance: OpeningBalance, upToMinor: number, reason: string): number {
  const inForce = effectiveBalance(balance);
  const amountMinor = Math.min(inForce, upToMinor);
  // A balance that is used up is corrected to null instead of 0. Nothing is written when there is
  // nothing to take.
  if (amountMinor > 0) correctBalance(writer, balance, { correctedAmountMinor: inForce - amountMinor || null, reason });
  return amountMinor;
}

type Settlement = { paidBy: Payment | OpeningBalance; invoice: Invoice; amountMinor: number; fromAdvance?: true };

function settleInvoice(records: Records, { paidBy, invoice, amountMinor, fromAdvance }: Settlement): void {
  // The outstanding amount is read while the object is built, so it is the debt before this
  // allocation counts.
  records.put(paymentAllocations, {
    id: crypto.randomUUID(),
    paymentId: paidBy.id,
    invoiceId: invoice.id,
    invoiceReference: invoice.invoiceReference,
    invoiceAmountMinor: invoice.amountMinor,
    outstandingBeforeMinor: outstandingAmount(records, invoice),
    amountMinor,
    fromAdvance,
  });
}

/** Lets an invoice take what its member has paid ahead, the oldest money first. */
export function takeAdvances(writer: Writer, invoice: Invoice): void {
  const { records } = writer;
  // Opening balances go before payments. The debt is asked for anew on each pass, because every
  // settlement lowers it; once it is 0, the remaining sources give nothing and no allocation is
  // stored.
  for (const balance of memberBalances(records, "member_advance", invoice)) {
    const owed = outstandingAmount(records, invoice);
    const amountMinor = takeFromBalance(writer, balance, owed, `Used for ${invoice.invoiceReference}`);
    if (amountMinor > 0) settleInvoice(records, { paidBy: balance, invoice, amountMinor, fromAdvance: true });
  }
  for (const payment of records.where(payments, { memberId: invoice.memberId, currency: invoice.currency })) {
    const amountMinor = Math.min(unusedAdvance(records, payment), outstandingAmount(records, invoice));
    if (amountMinor > 0) settleInvoice(records, { paidBy: payment, invoice, amountMinor, fromAdvance: true });
  }
}

/** Lets all that a member owes take what they have paid ahead. */
export function settleFromAdvances(writer: Writer, { memberId }: { memberId: string }, mayTake: (invoice: Invoice) => boolean = () => true): void {
  // `mayTake` lets a caller hold invoices back: `recordPayment` leaves out those that staff named,
  // so that a part payment is not topped up from the advance.
  for (const owing of writer.records.where(invoices, { memberId, status: "active" }).filter(mayTake)) takeAdvances(writer, owing);
}

function payableInvoice(records: Records, report: PaymentReport, { invoiceId, amountMinor }: { invoiceId: string; amountMinor: number }) {
  const invoice = records.need(invoices, invoiceId, "This invoice was not found.");
  if (invoice.memberId !== report.memberId) refuse(400, "This invoice belongs to another member.");
  if (invoice.currency !== report.currency) refuse(400, "This invoice is in another currency.");
  if (invoice.status === "voided") refuse(400, "This invoice has been voided.");
  if (amountMinor > outstandingAmount(records, invoice)) refuse(400, "The amount is higher than what this invoice still owes.");
  return invoice;
}

const PAYMENT_NEWS = {
  payment_reported: "It was reported, to be confirmed in Payments.",
  payment_confirmed: "It was confirmed.",
  payment_resolved: "Its report was closed without a payment.",
} as const;

export function notifyOfPayment(writer: Writer, kind: keyof typeof PAYMENT_NEWS, report: PaymentReport): void {
  const name = writer.records.get(members, report.memberId)?.displayName ?? "a member";
  // The amount is that of the report passed in, so a caller who wants to announce only a part
  // passes a copy with that amount.
  const title = `${amountText(report.amountMinor, report.currency)} from ${name}`;
  notifyStaff(writer.records, { kind, title, body: PAYMENT_NEWS[kind], branchId: report.receivingBranchId }, writer.now);
}
