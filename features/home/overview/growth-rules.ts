/*
 * Turns the monthly membership counts into what the growth panel shows: a series for one metric,
 * its latest change with a verdict, an average and short month names. The table of metrics ties it
 * together, as it says which count a metric takes and which direction is good. Months are taken in
 * the order given and not sorted, so the latest must come last for the change and the average to
 * be right.
 */
import type { ApiClient } from "@/api/staff-api";
import { MONTHS } from "@/ui/text/display-dates";
import { formatNumber } from "@/ui/text/money-format";

type TrendMonth = Pick<
  Awaited<ReturnType<ApiClient["gymSummary"]["memberTrends"]>>["months"][number],
  "month" | "activeMemberships" | "newMembers" | "lapsedMemberships"
>;

export const MEMBER_TRENDS_MONTHS = 12;
export const AVERAGE_WINDOW_MONTHS = 6;

/**
 * The order is that of the choices on the screen, and the first entry is the fallback for an
 * unknown id. The "of" field names the count to take from a month and is left out of the finished
 * metric.
 */
const METRICS = [
  { id: "covered", title: "Members on a current plan", label: "On a current plan", goodDirection: "up", of: "activeMemberships" },
  { id: "joined", title: "New members", label: "New members", goodDirection: "up", of: "newMembers" },
  { id: "lapsed", title: "Memberships lapsed", label: "Memberships lapsed", goodDirection: "down", of: "lapsedMemberships" },
] as const;

export type GrowthMetric = Omit<(typeof METRICS)[number], "of"> & { values: number[] };
export type GrowthSeries = GrowthMetric & { labels: string[] };

export function growthMetrics(months: readonly TrendMonth[]): GrowthMetric[] {
  return METRICS.map(({ of, ...metric }) => ({ ...metric, values: months.map((month) => month[of]) }));
}

/** An unknown id counts as the first metric. */
export function growthSeries(months: readonly TrendMonth[], id: string): GrowthSeries {
  const metrics = growthMetrics(months);
  // The fallback is there even without months, because the metrics come from the fixed table;
  // values and labels are then empty lists. Both are made from the same months, so they match by
  // position.
  return { ...(metrics.find((metric) => metric.id === id) ?? metrics[0]!), labels: months.map(({ month }) => monthLabel(month)) };
}

type GrowthChange = { text: string; isGood: boolean };

/** The last month against the one before; null with a single month. */
export function latestChange({ values, goodDirection }: Pick<GrowthSeries, "values" | "goodDirection">): GrowthChange | null {
  if (values.length < 2) return null;
  const change = values.at(-1)! - values.at(-2)!;
  // No change counts as good in both directions. Going from 5 lapses to 2 gives -3, which is good
  // for a metric that should go down and would be bad for one that should go up.
  const isGood = goodDirection === "up" ? change >= 0 : change <= 0;
  return { text: change === 0 ? "no change" : `${change > 0 ? "+" : "−"}${Math.abs(change)}`, isGood };
}

export function averageCaption(values: readonly number[], window = AVERAGE_WINDOW_MONTHS): string {
  // A window of 0 needs its own case, since slice(-0) would return the whole list instead of
  // nothing.
  const last = window > 0 ? values.slice(-window) : [];
  if (last.length === 0) return "No months to average yet.";
  const sum = last.reduce((total, value) => total + value, 0);
  // Divides by the values present, not by the window, so two months give a 2-month average.
  // Multiplying by 10 before rounding keeps one decimal: 49 over 4 months is 122.5, rounded to
  // 123, shown as 12.3.
  return `${last.length}-month average: ${formatNumber(Math.round((sum * 10) / last.length) / 10)}`;
}

/** Dec 26 */
export function monthLabel(date: string): string {
  // The text is split and never made into a Date, so no timezone can move the first of a month
  // into the month before. The default of 1 serves a text with just a year.
  const [year, month = 1] = date.split("-").map(Number);
  return `${MONTHS[month - 1] ?? date} ${String(year).slice(2)}`;
}
