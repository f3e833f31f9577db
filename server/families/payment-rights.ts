import { FINANCE_CAPABILITY_KEYS } from "@/contracts/finance-capability-keys";
import type { GymCall } from "../calls/call";
import { branches } from "../records/gyms";
import { type PaymentReport, paymentReports } from "../records/payments";

const PAYMENT_RIGHTS = FINANCE_CAPABILITY_KEYS.filter((key) => key.startsWith("finance.payment."));

type Rights = Pick<GymCall, "holds" | "records">;

/** Whoever may report, confirm or verify payments at a branch sees its reports. */
export function seesPayments({ holds }: Pick<Rights, "holds">, branchId: string | null): boolean {
  return PAYMENT_RIGHTS.some((right) => holds(right, branchId));
}

export function seesAnyPayments(call: Rights): boolean {
  return PAYMENT_RIGHTS.some((right) => holdsAnywhere(call, right));
}

/** Whether the caller holds the right at one branch at least. */
export function holdsAnywhere({ holds, records }: Rights, right: string): boolean {
  return holds(right, null) || records.all(branches).some(({ id }) => holds(right, id));
}

/** For `allow`: a right at the branch of a report. An unknown report lets whoever sees payments pass, to end with "not found". */
export function atReport(test: (call: Rights, report: PaymentReport) => boolean) {
  return (call: Rights, { reportId }: { reportId: string }): boolean => {
    const report = call.records.get(paymentReports, reportId);
    return report ? test(call, report) : seesAnyPayments(call);
  };
}

export const seesReport = atReport((call, { receivingBranchId }) => seesPayments(call, receivingBranchId));

/** Money other than cash also needs somebody who may judge its evidence. */
export function mayConfirm({ holds }: Pick<Rights, "holds">, { method, receivingBranchId }: Pick<PaymentReport, "method" | "receivingBranchId">): boolean {
  return holds("finance.payment.confirm", receivingBranchId) && (method === "cash" || holds("finance.payment.verify_noncash", receivingBranchId));
}

export function mayResolve({ holds }: Pick<Rights, "holds">, { receivingBranchId }: Pick<PaymentReport, "receivingBranchId">): boolean {
  return holds("finance.payment.confirm", receivingBranchId);
}
