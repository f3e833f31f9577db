/*
 * Turns a finance report into CSV text and holds the wording for each metric, which the printable
 * page uses too. Every data row is put together from three parts: cells about the report, the
 * figures of one metric, and cells about access and limits. Quoting comes last and covers every
 * cell, the header included. The plain-text share wraps the same text with a title.
 */
import type * as v from "valibot";
import type { FinanceReportMetric } from "@/contracts/finance/finance-report-metrics";
import type { financeReportOutput } from "@/contracts/finance/finance-reports";

/**
 * Inferred from the contract's schema, so a change there shows up here as a type error.
 */
export type FinanceReport = v.InferOutput<typeof financeReportOutput>;

/** On what basis each figure of the report was counted. */
export const financeReportLabels: Record<FinanceReportMetric, string> = {
  collected: "Collected payments (actual money date)",
  undated_collections: "Undated collections (current; excluded from dated collections)",
  pending_reports: "Pending report remainder (reported date; current status)",
  confirmed_report_portions: "Confirmed report portions (reported date; not additional collections)",
  voided_invoices: "Voided invoices (void date)",
  outstanding_current: "Outstanding invoice balances (current at generation; all dates)",
  cash_expense: "Cash expenses (recorded date; net of corrections as of generation; count includes fully corrected records)",
  cash_expense_return: "Cash expense returns (recorded date; net of corrections as of generation; count includes fully corrected records)",
  cash_deposit_removal:
    "Cash removed for deposit (recorded date; net of corrections as of generation; not bank credit; count includes fully corrected records)",
  cash_deposit_return: "Cash deposit returns (recorded date; net of corrections as of generation; count includes fully corrected records)",
  cash_manual_inflow: "Other cash inflows (recorded date; net of corrections as of generation; count includes fully corrected records)",
  cash_manual_outflow: "Other cash outflows (recorded date; net of corrections as of generation; count includes fully corrected records)",
  cash_recording_corrections: "Cash recording corrections (correction date; not money returned)",
};

/**
 * Repeated in the last cell of every data row, so a row copied elsewhere keeps its caveats. The
 * text contains a comma and depends on the quoting to stay in one cell.
 */
const LIMITATIONS =
  "Each register covers only branches the exporter could read; access yes may mean a subset of business branches; pending reports are not collected; confirmed report portions are not additional collections; figures with different bases must not be added together; undated and outstanding figures are current at generation; collected payments are gross; refunds/reversals named in untracked are not deducted from any figure; dates use the timezone current at generation, and later timezone changes may change historical ranges when regenerated; corrected cash amounts are net as of generation and counts include fully corrected records";

/**
 * The order must match the cells joined in `financeReportCsv`: five from `head`, six figures and
 * five from `tail`, 16 in all. Nothing checks this, so a new column has to be added in both
 * places.
 */
const HEADER = [
  "business_id",
  "timezone",
  "from_inclusive",
  "to_inclusive",
  "generated_at",
  "metric",
  "basis",
  "method",
  "currency",
  "amount_minor",
  "record_count",
  "access_invoices",
  "access_payments",
  "access_cash",
  "untracked",
  "limitations",
];

type Cell = string | number | null | undefined;

/** Begins with a byte-order mark, without which spreadsheets garble accents, and ends every line with CR LF. */
export function financeReportCsv(report: FinanceReport): string {
  const { access } = report;
  const head = [report.businessId, report.timezone, report.from, report.to, report.generatedAt];
  // `untracked` shares one cell, its names parted by bars, and reads "none" when the list is
  // empty.
  const tail = [
    ...[access.invoices, access.payments, access.cash].map((readable) => (readable ? "yes" : "no")),
    report.untracked.join("|") || "none",
    LIMITATIONS,
  ];
  // Amounts stay in minor units without a separator or currency sign, so 1250000 is written just
  // so.
  const rows: Cell[][] = report.rows.map(({ metric, method, currency, amountMinor, count }) => [
    metric,
    financeReportLabels[metric],
    method,
    currency,
    amountMinor,
    count,
  ]);
  // The placeholder fills the same six columns as a figure. An empty report thus still states its
  // range, access and limits, and the columns after it do not shift.
  const figures = rows.length > 0 ? rows : [["", "No report rows in this range", "", "", "", ""]];
  const lines = [HEADER, ...figures.map((row) => [...head, ...row, ...tail])];
  return `\uFEFF${lines.map((line) => `${line.map(quoted).join(",")}\r\n`).join("")}`;
}

/** For the system's plain-text share, when no file can be shared. */
export function reportShareContent(report: FinanceReport): { title: string; message: string } {
  return { title: `finance-report-${report.from}-${report.to}.csv`, message: financeReportCsv(report) };
}

function quoted(value: Cell): string {
  // Only null and undefined become an empty cell, while 0 stays "0". A quote inside is doubled: `a
  // "b"` is written as `"a ""b"""`.
  return `"${String(value ?? "").replaceAll('"', '""')}"`;
}
