import type { GymCall } from "@/server/calls/call";
import { type Payment, paymentReports, payments } from "@/server/records/payments/payments";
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
  const cash = records.between(paymentReports, "reportedAt", start, end).filter(({ reportedMoneyAt, method }) => reportedMoneyAt === null && method === "cash");
  const arrived = [
    ...records.between(payments, "actualMoneyAt", start, end),
    ...[...told, ...cash].flatMap(({ id: reportId }) => records.where(payments, { reportId, actualMoneyAt: null })),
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

/** Cash changes hands when it is reported; other money arrives at a time that has to be told. */
function arrivalOf(records: Records, { actualMoneyAt, reportId, method }: Payment): string | null {
  if (actualMoneyAt) return actualMoneyAt;
  const report = records.get(paymentReports, reportId);
  return report?.reportedMoneyAt ?? (method === "cash" ? (report?.reportedAt ?? null) : null);
}
