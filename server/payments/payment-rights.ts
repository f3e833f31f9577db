import type { GymCall } from "@/server/calls/call";
import { type PaymentReport, paymentReports } from "@/server/records/payments/payments";
import { holdsAnywhere, holdsOneOf, PAYMENT_RIGHTS } from "@/server/team/finance-rights";

type Rights = Pick<GymCall, "holds" | "records">;

/** Whoever may report, confirm or verify payments at a branch sees its reports. */
export function seesPayments(call: Pick<Rights, "holds">, branchId: string): boolean {
  return holdsOneOf(call, PAYMENT_RIGHTS, branchId);
}

export function seesAnyPayments(call: Rights): boolean {
  return holdsAnywhere(call, ...PAYMENT_RIGHTS);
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
