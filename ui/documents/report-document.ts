/*
 * Builds a finance report as one HTML string with its styles inline. Fixed notes and the date
 * range come first, then either the table of figures or a sentence saying that there are none.
 * Values from the report pass through `escapeHtml` where they are put into the markup, since the
 * page is plain string joining.
 */
import { escapeHtml } from "./escape-html";
import { type FinanceReport, financeReportLabels } from "./finance-report-csv";

/**
 * Headings from the fourth column on are aligned right to match the `num` cells below them. A
 * column added before the amount would need the 4 changed. Rows are kept from splitting across two
 * printed pages.
 */
const STYLE = `body{font-family:sans-serif;color:#111}
h1{font-size:20px}
table{border-collapse:collapse;width:100%}
th,td{border:1px solid #999;padding:6px 8px;text-align:left;font-size:12px}
th{background:#eee}
.num,th:nth-child(n+4){text-align:right;font-variant-numeric:tabular-nums}
tr{break-inside:avoid}
@page{margin:15mm}
.note{font-size:12px;color:#333}`;

/** The printable page of a finance report. */
export function buildReportHtml(report: FinanceReport): string {
  const { invoices, payments, cash } = report.access;
  // These sentences go into the page unescaped, which works because they are constants. A note
  // that quotes report data would have to escape it first. The last one appears as soon as one of
  // the three registers cannot be read.
  const notes = [
    "Live records can change after late verification. Pending reports are never collected money. Confirmed report portions describe reports and must not be added to collections.",
    "Outstanding balances and undated collections are current at generation across all dates. Cash movements use recording dates; corrections remain distinct from actual returns. Deposit removals are not verified bank deposits. Figures with different bases must not be added together.",
    "Only authorized register totals appear; each register may have a different branch scope. Member refunds and payment reversals are not tracked by these registers.",
    ...(invoices && payments && cash ? [] : ["Some registers are outside your access, so their rows are excluded."]),
  ];
  const range = `Business-local range: ${escapeHtml(report.from)} through ${escapeHtml(report.to)} (inclusive), ${escapeHtml(report.timezone)}. Generated ${escapeHtml(report.generatedAt)}.`;
  return `<!DOCTYPE html>
<html lang="en"><head><meta charset="utf-8"><title>Finance report</title><style>${STYLE}</style></head><body>
<h1>Finance report</h1>
<p class="note">Internal Tovrek records. Not a statutory document, bank statement or provider settlement.</p>
<p class="note">${range}</p>
<div class="note">${notes.map((note) => `<p>${note}</p>`).join("")}</div>
${report.rows.length > 0 ? figuresTable(report.rows) : "<p>No records match this report in the registers you can read.</p>"}
</body></html>`;
}

function figuresTable(rows: FinanceReport["rows"]): string {
  // A metric without a label shows its raw name, and a null method gives an empty cell. Amounts
  // are printed in minor units as they come, as the column heading says.
  const lines = rows.map(
    ({ metric, method, currency, amountMinor, count }) =>
      `<tr><td>${escapeHtml(financeReportLabels[metric] ?? metric)}</td><td>${escapeHtml(method)}</td><td>${escapeHtml(currency)}</td><td class="num">${escapeHtml(amountMinor)}</td><td class="num">${escapeHtml(count)}</td></tr>`,
  );
  return `<table><thead><tr><th>Metric</th><th>Method</th><th>Currency</th><th>Amount (minor)</th><th>Records</th></tr></thead><tbody>${lines.join("")}</tbody></table>`;
}
