import type { SampleGymSeed } from "@/server/calls/gym-seed";
import { daysAgo } from "@/server/calls/sample-times";
import { members } from "@/server/records/members/member";
import { invoices } from "@/server/records/payments/invoices";
import { type Payment, type PaymentReport, paymentReports, payments, voidedPayments } from "@/server/records/payments/payments";
import { receivingPlaces } from "./receiving-places";

/** More than a page of a member's history holds. */
const PAYMENTS = 55;

/**
 * One of the first members pays some rupees in advance whenever they come with a friend; their next invoice will take them. One of these
 * payments was taken back, and of a transfer nobody noted when it was sent.
 */
export function seedFrequentPayer({ as, records, gym, now, staff }: SampleGymSeed): void {
  const begin = daysAgo(now, 3 * PAYMENTS + 2);
  const wasBilledSince = (memberId: string) => records.where(invoices, { memberId }).some(({ issuedAt }) => issuedAt >= begin);
  const member = records
    .where(members, { status: "active" })
    .find(({ id, homeBranchId, createdAt }) => homeBranchId && createdAt < begin && !wasBilledSince(id));
  if (!member?.homeBranchId) return;
  const receivingEndpointId = receivingPlaces(records, member.homeBranchId).find(({ kind }) => kind === "bank_account")?.id ?? null;
  const money = { memberId: member.id, receivingBranchId: member.homeBranchId, amountMinor: 15_000, currency: gym.currency };
  const none = { evidenceKind: null, evidenceReference: null, receivingEndpointId: null, externalReference: null };
  const line = { evidenceKind: "bank_record", evidenceReference: "Line without a date", receivingEndpointId, externalReference: "UTR0020" } as const;
  const pay = (days: number, method: "cash" | "bank_transfer") => {
    const reported = { method, reportedMoneyAt: null, reportedExternalReference: null };
    const { report } = as(staff.reception, daysAgo(now, days)).membershipPayments.report({ ...money, ...reported });
    return as(staff.admin, daysAgo(now, days - 0.1)).membershipPayments.confirm({
      reportId: report.id,
      reportedPortionMinor: money.amountMinor,
      paymentAmountMinor: money.amountMinor,
      retainedAdvanceMinor: money.amountMinor,
      actualMoneyAt: null,
      allocations: [],
      ...(method === "cash" ? none : line),
    });
  };
  for (let count = PAYMENTS; count >= 1; count--) pay(3 * count + 1, count === 20 ? "bank_transfer" : "cash");

  // Only the service's own staff take a payment back.
  const { paymentId, reportId } = pay(2, "cash");
  records.put(voidedPayments, records.get(payments, paymentId) as Payment);
  records.remove(payments, paymentId);
  const report = records.put(paymentReports, { ...(records.get(paymentReports, reportId) as PaymentReport), confirmedAmountMinor: 0, status: "pending" });
  as(staff.admin, daysAgo(now, 1.9)).membershipPayments.resolve({
    reportId: report.id,
    assignmentId: staff.admin.id,
    outcome: "not_paid",
    reason: "The notes were given back the same day",
    evidenceReference: "Receipt signed by the member",
    evidenceKind: "cancelled",
  });
}
