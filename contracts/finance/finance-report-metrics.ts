export const FINANCE_REPORT_METRICS = [
  "collected",
  "undated_collections",
  "pending_reports",
  "confirmed_report_portions",
  "voided_invoices",
  "outstanding_current",
  "cash_expense",
  "cash_expense_return",
  "cash_deposit_removal",
  "cash_deposit_return",
  "cash_manual_inflow",
  "cash_manual_outflow",
  "cash_recording_corrections",
] as const;

export type FinanceReportMetric = (typeof FINANCE_REPORT_METRICS)[number];

/** The most days of a report's range. */
export const FINANCE_REPORT_MAX_DAYS = 366;

/** The most days of a range of collections per day. */
export const financeCollectedByDayMaxDays = 92;
