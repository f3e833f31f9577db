import type { CurrencyCode } from "@/contracts/fields/currency-codes";
import type { SampleGymSeed } from "@/server/calls/gym-seed";
import { daysAgo } from "@/server/calls/sample-times";
import { SeededRandom } from "@/server/calls/seeded-random";
import { members } from "@/server/records/members/members";
import { paymentReports, paymentResolutions, payments, voidedPayments } from "@/server/records/payments/payments";
import { recordPayment, recordReport } from "./payment-recording";
import { writerAt } from "./sample-payment-steps";

/** More than a page of a member's history holds. */
const PAYMENTS = 55;
const NO_EVIDENCE = { evidenceKind: null, evidenceReference: null, receivingEndpointId: null, externalReference: null };

/**
 * One of the first members pays some rupees in advance whenever they come with a friend. One of these payments was taken back, and
 * of one nobody noted when the money arrived. With a chance of their own, so that nothing else in the gym changes.
 */
export function seedFrequentPayer(seed: SampleGymSeed): void {
  const { records, gym, now, staff } = seed;
  const own = { ...seed, random: new SeededRandom(6_106) };
  const member = records.where(members, { status: "active" }).find(({ homeBranchId, createdAt }) => homeBranchId && createdAt < daysAgo(now, 3 * PAYMENTS + 2));
  if (!member?.homeBranchId) return;
  const money = { memberId: member.id, receivingBranchId: member.homeBranchId, amountMinor: 15_000, currency: gym.currency as CurrencyCode };
  const pay = (days: number, method: "cash" | "card_terminal") => {
    const report = recordReport(writerAt(own, staff.reception, daysAgo(now, days)), {
      ...money,
      method,
      reportedMoneyAt: null,
      reportedExternalReference: null,
    });
    const received = { reportedPortionMinor: money.amountMinor, amountMinor: money.amountMinor, retainedAdvanceMinor: money.amountMinor, allocations: [] };
    return recordPayment(writerAt(own, staff.admin, daysAgo(now, days - 0.1)), report, { ...received, ...NO_EVIDENCE, actualMoneyAt: null });
  };
  for (let count = PAYMENTS; count >= 1; count--) pay(3 * count + 1, count === 20 ? "card_terminal" : "cash");

  const voided = pay(2, "cash");
  records.remove(payments, voided.id);
  records.put(voidedPayments, voided);
  const report = records.get(paymentReports, voided.reportId);
  if (report) records.put(paymentReports, { ...report, confirmedAmountMinor: 0, status: "not_paid" });
  records.put(paymentResolutions, {
    id: own.random.id(),
    reportId: voided.reportId,
    outcome: "not_paid",
    reason: "The notes were given back the same day",
    evidenceReference: "Receipt signed by the member",
    evidenceKind: "cancelled",
    duplicateOfReportId: null,
    recordedByAssignmentId: staff.admin.id,
    recordedAt: daysAgo(now, 1.9),
  });
}
