/*
 * Plans the twelve months that end with the current one and turns a spending answer into chart
 * data for them. planSpendingYear fixes the range and the labels; the two bar functions then share
 * monthBars, which matches each planned month to the answer and applies their own choice of
 * values. Negative amounts are cut to zero here, for the charts alone.
 */
import type { ApiClient } from "@/api/staff-api";
import { formatDay } from "@/ui/text/chart-format";
import { addDays, firstOfMonth } from "./collections-period";

/**
 * Taken from the API client's own return type, so a changed answer shows up as type errors where
 * its fields are used.
 */
export type SpendingSummary = Awaited<ReturnType<ApiClient["financeReports"]["spendingSummary"]>>;

type SpendingMonth = { month: string; label: string };

export type SpendingYearPlan = {
  from: string;
  to: string;
  /** Twelve calendar months, oldest first; the key is YYYY-MM. */
  months: SpendingMonth[];
  /** A short label for each month. */
  axis: string[];
};

/** One month of a chart. A negative value is drawn as zero; the totals keep it. */
export type SpendingBarDatum = { month: string; label: string; name: string; values: Partial<Record<string, number>> };

/** From the bottom of a bar up. */
export const spendingSourceSeries = [
  { key: "cash", label: "Cash expenses" },
  { key: "supplier", label: "Supplier payouts" },
  { key: "reimbursement", label: "Reimbursements" },
] as const;

/**
 * The literal keys kept by "as const" let the panels index their rights and colours by key with
 * type checking.
 */
export const spendingFlowSeries = [
  { key: "in", label: "Money in" },
  { key: "out", label: "Money out" },
] as const;

export function planSpendingYear(today: string): SpendingYearPlan {
  // Offsets run from -11 to 0, so 2025-03-01 gives first days from 2024-04-01 to 2025-03-01.
  const firstDays = Array.from({ length: 12 }, (_, place) => firstOfMonth(today, place - 11));
  const months = firstDays.map((from) => {
    // Day strings in YYYY-MM-DD form compare in date order. On 2026-12-31 the month's last day
    // equals today, so it is no longer marked as running.
    const isRunning = addDays(firstOfMonth(from, 1), -1) > today;
    return { month: from.slice(0, 7), label: formatDay(from, { month: "short", year: "numeric" }) + (isRunning ? " (to date)" : "") };
  });
  return { from: firstDays[0]!, to: today, months, axis: firstDays.map((from) => formatDay(from, { month: "short" })) };
}

export function spendingSourceBars(plan: SpendingYearPlan, summary: SpendingSummary, currency: string): SpendingBarDatum[] {
  // Each source is cut to zero by itself, after returns are taken off. Cash of -50,000 beside
  // claims of 3,000 still draws 3,000 here, while the flow chart draws a negative month total as
  // zero.
  return monthBars(plan, summary, currency, (month) => ({
    cash: chartable(month.cashExpenseMinor),
    supplier: chartable(month.supplierPayoutMinor - month.supplierReturnMinor),
    reimbursement: chartable(month.reimbursementMinor),
  }));
}

export function spendingFlowBars(plan: SpendingYearPlan, summary: SpendingSummary, currency: string): SpendingBarDatum[] {
  return monthBars(plan, summary, currency, (month) => ({ in: chartable(month.moneyInMinor), out: chartable(month.moneyOutMinor) }));
}

type ValuesOf = (month: SpendingSummary["months"][number]) => SpendingBarDatum["values"];

/** A month that the answer leaves out had no money in it. */
function monthBars(plan: SpendingYearPlan, { months }: SpendingSummary, currency: string, valuesOf: ValuesOf): SpendingBarDatum[] {
  // Walking the plan instead of the answer yields one datum for each planned month, in order,
  // whatever order the answer has.
  return plan.months.map(({ month, label: name }, place) => {
    const answered = months.find((one) => one.month === month && one.currency === currency);
    return { month, label: plan.axis[place]!, name, values: answered ? valuesOf(answered) : {} };
  });
}

const chartable = (minor: number) => Math.max(0, minor);
