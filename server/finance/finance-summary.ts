/*
 * Turns payments, reports, invoices and cash movements into entries of one shape and adds them up
 * into the rows of the summary. Each source filters its records by the caller's rights before it
 * makes entries, so a closed register simply adds none. The metrics don't share one rule for time:
 * most go by a day in the range, but undated collections and outstanding invoices are shown as
 * they stand now, whatever the range.
 */
import type { CurrencyCode } from "@/contracts/fields/currency-codes";
import { FINANCE_REPORT_METRICS, type FinanceReportMetric } from "@/contracts/finance/finance-report-metrics";
import type { GymCall } from "@/server/calls/call";
import { type CashMovement, cashMovements, effectiveAmount } from "@/server/records/cash";
import { invoices } from "@/server/records/payments/invoices";
import { confirmedAmounts, isOpenReport, type Payment, paymentReports } from "@/server/records/payments/payments";
import { type BusinessDate, endOfDay, startOfDay, withinDays } from "@/server/store/business-dates";
import { totalOf } from "@/server/store/sums";
import { collections, undatedCollections } from "./collections";
import { readable } from "./finance-registers";

/**
 * One amount under one metric. `method` is null for invoices and cash movements, which are not
 * split by method.
 */
type Entry = { metric: FinanceReportMetric; method: string | null; currency: CurrencyCode; amountMinor: number };

/**
 * `satisfies` makes the compiler ask for a metric as soon as a new kind of cash movement is added.
 */
const CASH_METRICS = {
  expense: "cash_expense",
  expense_return: "cash_expense_return",
  deposit_removal: "cash_deposit_removal",
  deposit_return: "cash_deposit_return",
  manual_inflow: "cash_manual_inflow",
  manual_outflow: "cash_manual_outflow",
} as const satisfies Record<CashMovement["kind"], FinanceReportMetric>;

type Range = { from: BusinessDate; to: BusinessDate };

/** The totals of a range, one row for each metric, method and currency that has a record; rows of one metric stand together. */
export function summaryRows(call: GymCall, range: Range): (Entry & { count: number })[] {
  // The same money may stand under several metrics: a confirmed cash payment is both collected and
  // a confirmed portion. Rows of different metrics must not be added up.
  const entries = [...collectionEntries(call, range), ...reportEntries(call, range), ...invoiceEntries(call, range), ...cashEntries(call, range)];
  // Currency is part of the key, so amounts of two currencies are not added together.
  const rows = [...Map.groupBy(entries, ({ metric, method, currency }) => `${metric}/${method}/${currency}`).values()].map((group) => ({
    ...(group[0] as Entry),
    amountMinor: totalOf(group),
    count: group.length,
  }));
  // The list of metrics sets the order. The sort is stable, so rows of one metric keep the order
  // in which their groups arose.
  return rows.sort((a, b) => FINANCE_REPORT_METRICS.indexOf(a.metric) - FINANCE_REPORT_METRICS.indexOf(b.metric));
}

function collectionEntries(call: GymCall, range: Range): Entry[] {
  const entryOf =
    (metric: FinanceReportMetric) =>
    ({ method, currency, amountMinor }: Pick<Payment, "method" | "currency" | "amountMinor">): Entry => ({ metric, method, currency, amountMinor });
  // The undated ones take no range, as there is no day to compare with it; they return in the
  // summary of each range until a day is known.
  return [...collections(call, range).map(entryOf("collected")), ...undatedCollections(call).map(entryOf("undated_collections"))];
}

/** The waiting and the settled part of each report, on the day of the report. */
function reportEntries(call: GymCall, range: Range): Entry[] {
  const { timezone } = call.gym;
  const reports = call.records.between(paymentReports, "reportedAt", startOfDay(range.from, timezone), endOfDay(range.to, timezone));
  const visible = readable(
    call,
    "payments",
    reports.map((report) => ({ ...report, branchId: report.receivingBranchId })),
  );
  return visible.flatMap((report) => {
    const { method, currency, amountMinor, confirmedAmountMinor } = report;
    // An open report of 1,000 with 400 confirmed gives two entries: 600 pending and 400 confirmed.
    const waiting = isOpenReport(report) ? [{ metric: "pending_reports" as const, method, currency, amountMinor: amountMinor - confirmedAmountMinor }] : [];
    // Without this condition, a report of which nothing was confirmed would add a row of 0.
    const settled = confirmedAmountMinor > 0 ? [{ metric: "confirmed_report_portions" as const, method, currency, amountMinor: confirmedAmountMinor }] : [];
    return [...waiting, ...settled];
  });
}

function invoiceEntries(call: GymCall, range: Range): Entry[] {
  const isInRange = withinDays(range, call.gym.timezone);
  // Read once for all invoices, by invoice id; an invoice that is missing from it has nothing
  // confirmed.
  const confirmed = confirmedAmounts(call.records);
  return readable(call, "invoices", call.records.all(invoices)).flatMap((invoice): Entry[] => {
    const { currency, voidedAt } = invoice;
    // This comes first so that a voided invoice does not count as outstanding as well. It is shown
    // with its full amount, on the day it was voided.
    if (voidedAt !== null) return isInRange(voidedAt) ? [{ metric: "voided_invoices", method: null, currency, amountMinor: invoice.amountMinor }] : [];
    const amountMinor = invoice.amountMinor - (confirmed.get(invoice.id) ?? 0);
    // The range is left out on purpose of the metric: this is what is still owed now. An invoice
    // that is covered in full gives no entry.
    return amountMinor > 0 ? [{ metric: "outstanding_current", method: null, currency, amountMinor }] : [];
  });
}

/** A movement that was corrected still counts as a record, with an amount of 0. */
function cashEntries(call: GymCall, range: Range): Entry[] {
  const isInRange = withinDays(range, call.gym.timezone);
  return readable(call, "cash", call.records.all(cashMovements)).flatMap((movement): Entry[] => {
    const { kind, currency, recordedAt, correction, amountMinor } = movement;
    const recorded: Entry = { metric: CASH_METRICS[kind], method: null, currency, amountMinor: effectiveAmount(movement) };
    const corrected: Entry = { metric: "cash_recording_corrections", method: null, currency, amountMinor };
    // Recording and correction are each judged by their own time. A movement of 77 recorded in
    // March and corrected in April adds 0 to the expenses of March and 77 to the corrections of
    // April.
    return [...(isInRange(recordedAt) ? [recorded] : []), ...(correction && isInRange(correction.correctedAt) ? [corrected] : [])];
  });
}
