import type { ApiClient } from "@/api/staff-api";
import { moneyMethodLabel, statusLabel, statusTone } from "@/features/finance/kit/money-words";
import type { RecordRowProps } from "@/features/finance/kit/records/record-row";
import { formatDayOf } from "@/ui/text/display-dates";
import { formatMinorCurrency } from "@/ui/text/money-format";

/** What a member says they paid, with what the caller may do about it. */
export type PaymentReport = Awaited<ReturnType<ApiClient["membershipPayments"]["queue"]>>["reports"][number];

/** What is left to confirm, long before the list is read again over a slow network: nobody does the same once more. */
export function withoutPortion(reports: readonly PaymentReport[], reportId: string, portionMinor: number): PaymentReport[] {
  return reports.flatMap((report) => {
    if (report.id !== reportId) return [report];
    const confirmedAmountMinor = report.confirmedAmountMinor + portionMinor;
    const remainingAmountMinor = report.remainingAmountMinor - portionMinor;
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
