/*
 * Single steps from which sample payments are put together: reception reports money, then the
 * admin confirms it with the evidence that suits its method. Each step gets its own made-up
 * instant and writes through a writer that carries it, so the caller has to keep the instants in
 * order. The report returned by the first step is what the second one needs.
 */
import type { PaymentEndpointKind, ReportedPaymentMethod } from "@/contracts/payments/payment-methods";
import type { DaySeed, Seed } from "@/server/calls/gym-seed";
import { type Invoice, outstandingAmount } from "@/server/records/payments/invoices";
import type { PaymentReport } from "@/server/records/payments/payments";
import { notifyOfPayment, recordPayment, recordReport, type Writer } from "./payment-recording";
import { receivingPlaces } from "./receiving-places";

/** Where payments are made up, who records them, and since when the gym's inbox tells of them. */
export type PaymentSeed = DaySeed & { newsSince: string };

/**
 * Negative minutes go back: later(x, -60) is an hour before x. The result is in UTC with a fixed
 * width, so instants can be compared as plain strings. An unreadable instant throws.
 */
export function later(instant: string, minutes: number): string {
  return new Date(Date.parse(instant) + minutes * 60_000).toISOString();
}

export function writerAt({ records }: Seed, assignment: { id: string }, now: string): Writer {
  return { records, now, assignment };
}

/** The desk reports that a member paid all that an invoice still owes. Only of a transfer does it ask when that was sent. */
export function reportPayment(seed: PaymentSeed, invoice: Invoice, method: ReportedPaymentMethod, at: string): PaymentReport {
  const { memberId, branchId, currency } = invoice;
  const writer = writerAt(seed, seed.staff.reception, at);
  // The amount is read at the moment of the call: two reports made before either is confirmed both
  // carry the same sum.
  const money = { memberId, receivingBranchId: branchId, amountMinor: outstandingAmount(seed.records, invoice), currency, method };
  const report = recordReport(writer, { ...money, reportedMoneyAt: method === "bank_transfer" ? at : null, reportedExternalReference: null });
  if (at > seed.newsSince) notifyOfPayment(writer, "payment_reported", report);
  return report;
}

/**
 * Leaving out cash makes the compiler ask for an entry here for every other method that can be
 * reported.
 */
const ARRIVAL: Readonly<
  Record<Exclude<ReportedPaymentMethod, "cash">, { kind: PaymentEndpointKind; evidenceKind: "bank_record" | "merchant_record" | "terminal_record" }>
> = {
  upi: { kind: "upi_merchant", evidenceKind: "merchant_record" },
  card_terminal: { kind: "card_terminal", evidenceKind: "terminal_record" },
  bank_transfer: { kind: "bank_account", evidenceKind: "bank_record" },
};

type Confirmed = { report: PaymentReport; invoice: Invoice; amountMinor: number; at: string };

/** That much of a report was verified, and all of it settles the invoice. */
export function confirmAll(seed: PaymentSeed, { report, invoice, amountMinor, at }: Confirmed): void {
  const writer = writerAt(seed, seed.staff.admin, at);
  const allocations = [{ invoiceId: invoice.id, amountMinor }];
  // For 60_000 of a report of 120_000, portion, payment and allocation are all 60_000, which
  // leaves 0 to retain as an advance.
  const settled = { reportedPortionMinor: amountMinor, amountMinor, retainedAdvanceMinor: 0, actualMoneyAt: null, allocations };
  recordPayment(writer, report, { ...settled, ...evidenceOf(seed, report) });
  // The notice carries the confirmed amount in place of the reported one, which differs when only
  // a part was verified.
  if (at > seed.newsSince) notifyOfPayment(writer, "payment_confirmed", { ...report, amountMinor });
}

function evidenceOf({ records, random }: PaymentSeed, { method, receivingBranchId }: PaymentReport) {
  // Neither method has an entry in ARRIVAL; returning here also narrows the type for the lookup
  // below.
  if (method === "cash" || method === "razorpay") {
    return { evidenceKind: null, evidenceReference: null, receivingEndpointId: null, externalReference: null };
  }
  const { kind, evidenceKind } = ARRIVAL[method];
  // The place must be of the kind on which the method arrives; a branch without such a place gets
  // null.
  return {
    evidenceKind,
    evidenceReference: `Statement line ${random.between(1, 80)}`,
    receivingEndpointId: receivingPlaces(records, receivingBranchId).find((place) => place.kind === kind)?.id ?? null,
    externalReference: `TXN${random.between(10_000_000, 99_999_999)}`,
  };
}
