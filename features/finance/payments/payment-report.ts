import type { ApiClient } from "@/api/staff-api";
import { moneyMethodLabel, statusLabel, statusTone } from "@/features/finance/kit/money-words";
import type { RecordRowProps } from "@/features/finance/kit/records/record-row";
import { formatDayOf } from "@/ui/text/display-dates";
import { formatMinorCurrency } from "@/ui/text/money-format";

/** What a member says they paid, with what the caller may do about it. */
export type PaymentReport = Awaited<ReturnType<ApiClient["membershipPayments"]["queue"]>>["reports"][number];

/**
 * What is left to confirm, long before the list is read again over a slow network: nobody does the same once more. The portion counts
 * from the report as it was sent, since a list that was read again meanwhile may lack the portion already.
 */
export function withoutPortion(reports: readonly PaymentReport[], sent: PaymentReport, portionMinor: number): PaymentReport[] {
  const remainingAmountMinor = sent.remainingAmountMinor - portionMinor;
  const confirmedAmountMinor = sent.confirmedAmountMinor + portionMinor;
  return reports.flatMap((report) => {
    if (report.id !== sent.id || report.remainingAmountMinor <= remainingAmountMinor) return [report];
    return remainingAmountMinor > 0 ? [{ ...report, confirmedAmountMinor, remainingAmountMinor, status: "partially_confirmed" }] : [];
  });
}

export const REPORT_FILTERS = [
  { value: "all", label: "All" },
  { value: "pending", label: "Pending" },
  { value: "partially_confirmed", label: "Partial" },
] as const;

export type ReportFilter = (typeof REPORT_FILTERS)[number]["value"];

export function filterReports(reports: readonly PaymentReport[], filter: ReportFilter): readonly PaymentReport[] {
  return filter === "all" ? reports : reports.filter(({ status }) => status === filter);
}

export function describeReport(report: PaymentReport): RecordRowProps {
  const { memberName, memberNumber, method, receivingBranchName, reportedAt, remainingAmountMinor, currency, status } = report;
  return {
    title: memberName,
    meta: [memberNumber, moneyMethodLabel(method), receivingBranchName, formatDayOf(reportedAt)].join(" · "),
    value: formatMinorCurrency(remainingAmountMinor, currency),
    status: statusLabel(status),
    statusTone: statusTone(status),
  };
}
