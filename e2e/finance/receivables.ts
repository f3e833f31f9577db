/*
 * Reads the server's stored finance records for the tests and builds the input for a new cash
 * report. The search for a debtor joins members, invoices, allocations and reports by their ids;
 * the invoice it returns can go straight into the report builder, which takes member and branch
 * from it. Amounts are whole paise throughout, so 50_050 stands for ₹500.50.
 */
import type { Trial } from "../journey";

/* What the server holds of the money that members owe and pay. */

export type StoredInvoice = { id: string; invoiceReference: string; memberId: string; branchId: string; amountMinor: number; status: string };
export type Allocation = { paymentId: string; invoiceId: string; amountMinor: number };
export type StoredPayment = { id: string; memberId: string; amountMinor: number };
export type StoredReport = {
  id: string;
  memberId: string;
  receivingBranchId: string;
  status: string;
  confirmedAmountMinor: number;
  acknowledgementReference: string;
};
type StoredMember = { id: string; displayName: string; memberNumber: string; status: string; phone: string | null };

/**
 * The caller names the type that belongs to the kind. Nothing checks the answer against it, so a
 * wrong pair shows only when a field is read.
 */
export const recordsOf = <Kind>(trial: Trial, kind: string) => trial.get<Kind[]>(`records?kind=${kind}`);

/** A member who owes all of one of the latest invoices and has reported nothing about it. */
export async function aDebtor(trial: Trial, suits: (member: StoredMember) => boolean = () => true): Promise<{ member: StoredMember; invoice: StoredInvoice }> {
  // A single allocation is enough to rule an invoice out, even one that covers just part of it.
  const settled = new Set((await recordsOf<Allocation>(trial, "paymentAllocations")).map(({ invoiceId }) => invoiceId));
  // A resolved report no longer stands in the way; one in any other state excludes the member with
  // all their invoices.
  const reporting = new Set(
    (await recordsOf<StoredReport>(trial, "paymentReports")).flatMap(({ memberId, status }) => (status === "resolved" ? [] : memberId)),
  );
  const members = await recordsOf<StoredMember>(trial, "members");
  // Goes through a reversed copy from the last stored invoice back and returns the first that
  // fits, so the same data gives the same debtor.
  for (const invoice of (await recordsOf<StoredInvoice>(trial, "invoices")).toReversed()) {
    const member = members.find(({ id }) => id === invoice.memberId);
    const owes = invoice.status === "active" && !settled.has(invoice.id) && !reporting.has(invoice.memberId);
    if (owes && member?.status === "active" && suits(member)) return { member, invoice };
  }
  // Failing here names the cause, instead of letting a test go on without a member.
  throw new Error("Nobody owes anything.");
}

/** Somebody else's report at the desk, of cash. */
export function cashReport({ memberId, branchId }: StoredInvoice, amountMinor: number) {
  const none = { reportedMoneyAt: null, reportedExternalReference: null };
  // A fresh key for each call makes two reports of the same amount separate requests, which the
  // tests on duplicates and long lists need.
  return { memberId, receivingBranchId: branchId, amountMinor, currency: "INR", method: "cash", requestKey: crypto.randomUUID(), ...none };
}
