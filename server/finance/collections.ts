import type { GymCall } from "@/server/calls/call";
import { type Payment, type PaymentReport, paymentReports, payments } from "@/server/records/payments/payments";
import { type BusinessDate, businessDateAt, endOfDay, startOfDay } from "@/server/store/business-dates";
import type { Records } from "@/server/store/records";
import { readable } from "./finance-registers";

export type Collection = Payment & {
  branchId: string;
  /** The day on which the money arrived. */
  date: BusinessDate;
};

type Range = { from: BusinessDate; to: BusinessDate };

/** The confirmed payments whose money arrived on those days, as far as the caller may read them. */
export function collections(call: GymCall, { from, to }: Range): Collection[] {
  const { records, gym } = call;
  const [start, end] = [startOfDay(from, gym.timezone), endOfDay(to, gym.timezone)];
  const told = records.between(paymentReports, "reportedMoneyAt", start, end);
  const atDesk = records.between(paymentReports, "reportedAt", start, end).filter((report) => report.reportedMoneyAt === null && isPaidAtDesk(report));
  const arrived = [
    ...records.between(payments, "actualMoneyAt", start, end),
    ...[...told, ...atDesk].flatMap(({ id: reportId }) => records.where(payments, { reportId, actualMoneyAt: null })),
  ];
  const dated = arrived.map((payment) => ({
    ...payment,
    branchId: payment.receivingBranchId,
    date: businessDateAt(arrivalOf(records, payment) as string, gym.timezone),
  }));
  return readable(call, "payments", dated);
}

/** Payments of all times for which nobody said when the money arrived, and which don't show it themselves. */
export function undatedCollections(call: GymCall): Payment[] {
  const undated = call.records.all(payments).filter((payment) => arrivalOf(call.records, payment) === null);
  return readable(
    call,
    "payments",
    undated.map((payment) => ({ ...payment, branchId: payment.receivingBranchId })),
  );
}

function arrivalOf(records: Records, { actualMoneyAt, reportId }: Payment): string | null {
  if (actualMoneyAt) return actualMoneyAt;
  const report = records.get(paymentReports, reportId);
  return report?.reportedMoneyAt ?? (report && isPaidAtDesk(report) ? report.reportedAt : null);
}

/** Whoever pays at the desk does so when it is reported. A transfer may have been sent on any day, which has to be told. */
function isPaidAtDesk({ method }: PaymentReport): boolean {
  return method !== "bank_transfer";
}
