import type { GymCall } from "@/server/calls/call";
import { type Payment, paymentReports, payments } from "@/server/records/payments";
import { type BusinessDate, businessDateAt } from "@/server/store/business-dates";
import type { Records } from "@/server/store/records";
import { readable } from "./finance-registers";

export type Collection = Payment & {
  branchId: string;
  /** The day on which the money arrived; null when nobody said it and the payment itself doesn't show it. */
  date: BusinessDate | null;
};

/** The confirmed payments that the caller may read. */
export function collections(call: GymCall): Collection[] {
  const { records, gym } = call;
  const all = records.all(payments).map((payment) => {
    const arrivedAt = arrivalOf(records, payment);
    return { ...payment, branchId: payment.receivingBranchId, date: arrivedAt === null ? null : businessDateAt(arrivedAt, gym.timezone) };
  });
  return readable(call, "payments", all);
}

/** Cash changes hands when it is reported; other money arrives at a time that has to be told. */
function arrivalOf(records: Records, { actualMoneyAt, reportId, method }: Payment): string | null {
  const report = records.get(paymentReports, reportId);
  return actualMoneyAt ?? report?.reportedMoneyAt ?? (method === "cash" ? (report?.reportedAt ?? null) : null);
}
