import type { DaySeed, SampleGymSeed } from "@/server/calls/gym-seed";
import { members } from "@/server/records/members/member";
import { type MembershipPeriod, membershipPeriods } from "@/server/records/members/membership-period";
import { planRevisions } from "@/server/records/members/membership-plan";
import { type Invoice, invoices, outstandingAmount } from "@/server/records/payments/invoices";
import { isOpenReport, type PaymentReport, paymentReports } from "@/server/records/payments/payments";
import { addDays } from "@/server/store/business-dates";
import { recordInvoice, voidInvoice } from "./invoice-issuing";
import { seedFrequentPayer } from "./sample-frequent-payer";
import { confirmAll, later, type PaymentSeed, reportPayment, writerAt } from "./sample-payment-steps";

/** Older members than the latest so many have no history of payments: a gym made for measuring would take too long to make. */
const BILLED_MEMBERS = 600;
const HOUR = 60;
const DAY = 24 * HOUR;

/** What became of a bill. It does what is due, then gives the time at which it goes on. */
type Story = Generator<string, void>;

type Bill = { period: MembershipPeriod; branchId: string; at: string };

/** Things that can wait for somebody, the newest first. Every other one of the latest bills is an example, the rest was paid. */
const OPEN = ["cash", "upi", "partly", "card_terminal", "unpaid", "bank_transfer", "duplicate", "unpaid", "not_paid", "cash", "unpaid", "voided"] as const;

type OpenOutcome = (typeof OPEN)[number];

/** Reports on money go back 30 days; by then another example stands in them. */
const EXAMPLE_DAYS = 25;

/** A year of invoices and payments: each period is billed when it is recorded, and most members pay at once. */
export function seedSamplePayments(seed: SampleGymSeed): void {
  const billed = seed.records.all(members).slice(-BILLED_MEMBERS);
  const periods = billed.flatMap(({ id }) => seed.records.where(membershipPeriods, { memberId: id }));
  payForPeriods({ ...seed, newsSince: later(seed.now, -30 * DAY) }, periods, OPEN);
  seedFrequentPayer(seed);
}

/** Bills the periods of later days. Now and then a payment waits for somebody, and an invoice is written again. */
export function goOnPaying(seed: DaySeed, { after, periods }: { after: string; periods: readonly MembershipPeriod[] }): void {
  const { records, now } = seed;
  const lately = later(now, -EXAMPLE_DAYS * DAY);
  const waits = records.all(paymentReports).some((report) => isOpenReport(report) && report.reportedAt > lately);
  const wasVoided = records.all(invoices).some(({ voidedAt }) => voidedAt !== null && voidedAt > lately);
  payForPeriods({ ...seed, newsSince: after }, periods, [...(waits ? [] : ["upi" as const]), ...(wasVoided ? [] : ["voided" as const])]);
}

/** Bills these periods and lets the members pay, with the given examples among the latest bills. */
export function payForPeriods(seed: PaymentSeed, periods: readonly MembershipPeriod[], examples: readonly OpenOutcome[] = []): void {
  const bills = periods.flatMap((period): Bill[] => {
    const branchId = seed.records.get(members, period.memberId)?.homeBranchId;
    return branchId ? [{ period, branchId, at: period.createdAt }] : [];
  });
  bills.sort((a, b) => (a.at < b.at ? -1 : 1));
  // Whoever joined within the last hour has only got the bill.
  const old = bills.findLastIndex(({ at }) => at < later(seed.now, -HOUR));
  const stories = bills.map((bill, index) => {
    const outcome = index > old ? "unpaid" : examples[(old - index) / 2];
    return { at: bill.at, story: outcome ? openBill(seed, bill, outcome) : settledBill(seed, bill) };
  });
  tellInOrder(stories, seed.now);
}

/** All stories advance together, so that running numbers and lists follow the order of time. */
function tellInOrder(stories: { at: string; story: Story }[], now: string): void {
  for (let next = stories.shift(); next && next.at <= now; next = stories.shift()) {
    const { value: at, done } = next.story.next();
    if (done || at === undefined) continue;
    const place = stories.findIndex((other) => other.at > at);
    stories.splice(place === -1 ? stories.length : place, 0, { at, story: next.story });
  }
}

function issue(seed: PaymentSeed, { period, branchId, at }: Bill, replaces?: Invoice): Invoice {
  const price = seed.records.need(planRevisions, period.planRevisionId ?? "", "This price was not found.");
  return recordInvoice(writerAt(seed, seed.staff.admin, at), { period, price, branchId, replaces });
}

function* settledBill(seed: PaymentSeed, bill: Bill, fate = seed.random.next()): Story {
  const { random, staff, now } = seed;
  let invoice = issue(seed, bill);
  if (fate < 0.012) {
    const at = later(bill.at, 20);
    yield at;
    const voided = voidInvoice(writerAt(seed, staff.owner, at), invoice, "Issued with a typing error");
    // Some give up when their invoice has to be written again.
    if (fate < 0.004) return;
    invoice = issue(seed, { ...bill, at }, voided);
  } else if (fate < 0.03) return;
  if (outstandingAmount(seed.records, invoice) === 0) return;
  const due = later(invoice.issuedAt, random.chance(0.12) ? random.between(1, 9) * DAY : random.between(1, 15));
  // Whoever would pay on a later day has just been here.
  const paidAt = due < now ? due : later(now, -HOUR / 2);
  yield paidAt;
  const report = reportPayment(seed, invoice, random.pick(["upi", "upi", "upi", "cash", "cash", "card_terminal", "bank_transfer"]), paidAt);
  const confirmedAt = later(paidAt, random.between(2, 25));
  yield confirmedAt;
  confirmAll(seed, { report, invoice, amountMinor: report.amountMinor, at: confirmedAt });
}

function* openBill(seed: PaymentSeed, bill: Bill, outcome: OpenOutcome): Story {
  if (outcome === "voided") return yield* settledBill(seed, bill, 0.01);
  const invoice = issue(seed, bill);
  if (outcome === "unpaid" || outstandingAmount(seed.records, invoice) === 0) return;
  const reportedAt = later(bill.at, 4);
  yield reportedAt;
  const method = outcome === "partly" || outcome === "duplicate" || outcome === "not_paid" ? "upi" : outcome;
  const report = reportPayment(seed, invoice, method, reportedAt);
  const decidedAt = later(reportedAt, 8);
  yield decidedAt;
  if (outcome === "partly") confirmAll(seed, { report, invoice, amountMinor: Math.round(report.amountMinor / 2), at: decidedAt });
  else if (outcome === "not_paid") close(seed, { report, original: null, at: decidedAt });
  else if (outcome === "duplicate") close(seed, { report: reportPayment(seed, invoice, method, decidedAt), original: report, at: later(decidedAt, 2) });
  else if (outcome !== "cash") followUp(seed, report, decidedAt);
}

type Closing = { report: PaymentReport; original: PaymentReport | null; at: string };

function close({ as, staff }: PaymentSeed, { report, original, at }: Closing): void {
  const named = { reportId: report.id, assignmentId: staff.admin.id };
  const { resolve } = as(staff.admin, at).membershipPayments;
  if (original) resolve({ ...named, outcome: "duplicate", reason: "Entered twice at the desk", duplicateOfReportId: original.id });
  else {
    const evidence = { evidenceReference: "Message of the bank", evidenceKind: "cancelled" } as const;
    resolve({ ...named, outcome: "not_paid", reason: "The bank cancelled the transfer", ...evidence });
  }
}

function followUp({ as, staff, today }: PaymentSeed, { id: reportId, method }: PaymentReport, at: string): void {
  const nextFollowUpOn = addDays(today, method === "upi" ? 0 : 3);
  as(staff.reception, at).membershipPaymentFollowUps.add({ reportId, note: "Asked for the receipt of the payment", nextFollowUpOn });
}
