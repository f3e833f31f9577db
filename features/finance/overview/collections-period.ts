import { calendarDateMs, formatDay } from "@/ui/text/chart-format";

/** Two windows of the same length, the one that ends today and the one just before it. All dates are the gym's own. */

export const collectionsPeriodKeys = ["week", "month", "year"] as const;
export type CollectionsPeriodKey = (typeof collectionsPeriodKeys)[number];

/** A range of days to which both ends belong. */
type DateRange = { from: string; to: string };

export type CollectionsPeriodPlan = {
  compareLabel: string;
  /** Oldest first; the last one ends today. */
  buckets: DateRange[];
  /** A short label for each bucket. */
  axis: string[];
  previous: DateRange;
};

const DAY_MS = 86_400_000;

export function planCollectionsPeriod(key: CollectionsPeriodKey, today: string): CollectionsPeriodPlan {
  switch (key) {
    case "week":
      return planDays(today, { buckets: 7, daysEach: 1, label: { weekday: "short" } });
    case "month":
      return planDays(today, { buckets: 4, daysEach: 7, label: { day: "numeric", month: "short" } });
    case "year":
      return planMonths(today);
  }
}

/** The date so many days later; a text that is no date stays as it is. */
export function addDays(date: string, days: number): string {
  const noon = calendarDateMs(date);
  return noon === null ? date : dateOf(noon + days * DAY_MS);
}

/** Counts both ends: a date to itself is one day. 0 when either text is no date. */
export function daysBetween(from: string, to: string): number {
  const [first, last] = [calendarDateMs(from), calendarDateMs(to)];
  return first === null || last === null ? 0 : Math.round((last - first) / DAY_MS) + 1;
}

type DayBuckets = { buckets: number; daysEach: number; label: Intl.DateTimeFormatOptions };

function planDays(today: string, { buckets, daysEach, label }: DayBuckets): CollectionsPeriodPlan {
  const days = buckets * daysEach;
  const start = addDays(today, 1 - days);
  const ranges = Array.from({ length: buckets }, (_, place) => {
    const from = addDays(start, place * daysEach);
    return { from, to: addDays(from, daysEach - 1) };
  });
  return {
    compareLabel: `Vs previous ${days} days`,
    buckets: ranges,
    axis: ranges.map(({ from }) => formatDay(from, label)),
    previous: { from: addDays(start, -days), to: addDays(start, -1) },
  };
}

/** Twelve calendar months; the current one ends today. */
function planMonths(today: string): CollectionsPeriodPlan {
  const buckets = Array.from({ length: 12 }, (_, place) => {
    const from = firstOfMonth(today, place - 11);
    const lastDay = addDays(firstOfMonth(today, place - 10), -1);
    return { from, to: lastDay > today ? today : lastDay };
  });
  const start = buckets[0]!.from;
  return {
    compareLabel: "Vs previous 12 months",
    buckets,
    axis: buckets.map(({ from }) => formatDay(from, { month: "short" })),
    previous: { from: addDays(start, -daysBetween(start, today)), to: addDays(start, -1) },
  };
}

export function firstOfMonth(date: string, monthsLater: number): string {
  const noon = calendarDateMs(date);
  if (noon === null) return date;
  const day = new Date(noon);
  day.setUTCMonth(day.getUTCMonth() + monthsLater, 1);
  return dateOf(day.getTime());
}

const dateOf = (instant: number) => new Date(instant).toISOString().slice(0, 10);
