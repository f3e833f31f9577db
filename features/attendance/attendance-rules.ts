import { zoneClockAt } from "@/contracts/fields/zone-clock";
import { businessDateOf, safeZone, shiftDate } from "@/data/local/business-date";
import type { DayVisit } from "@/data/local/readers";
import { formatDay } from "@/ui/text/display-dates";
import { type ArrivalFilter, isCoveredBasis } from "./attendance-labels";

/** An open visit of this age was more likely never checked out. */
export const openVisitMaxAgeMs = 43_200_000;

/** The most visits that one day list holds; a list of that length may have been cut. */
export const ARRIVALS_DAY_LIMIT = 200;

type VisitFacts = Pick<DayVisit, "arrivedAt" | "checkedOutAt"> & Partial<Pick<DayVisit, "invalid" | "durationSeconds" | "admissionBasis">>;

type DayContext = { businessDate?: string; timezone?: string; now?: string | number | Date };

/** In the building: open, of the list's own day, and not too old. What cannot be dated counts as inside. */
export function isStillInside({ arrivedAt, checkedOutAt }: VisitFacts, context?: DayContext): boolean {
  if (checkedOutAt !== null && checkedOutAt !== undefined) return false;
  if (!context?.businessDate || !context.timezone) return true;
  const arrival = Date.parse(arrivedAt);
  if (!Number.isNaN(arrival) && businessDateOf(arrival, safeZone(context.timezone)) !== context.businessDate) return false;
  return isRecentArrival(arrivedAt, context.now ?? Date.now());
}

/** Whether whoever arrived then may still be here, also past midnight. What cannot be dated counts as recent. */
export function isRecentArrival(arrivedAt: string, now: string | number | Date): boolean {
  const arrival = Date.parse(arrivedAt);
  return Number.isNaN(arrival) || new Date(now).getTime() - arrival < openVisitMaxAgeMs;
}

export type ArrivalStats = { arrivals: number; inside: number; averageStaySeconds: number | null; uncovered: number };

export function arrivalStats<Visit extends VisitFacts>(visits: readonly Visit[], isCovered: (basis: string) => boolean, context?: DayContext): ArrivalStats {
  const valid = withoutInvalid(visits);
  const stays = valid.flatMap(({ durationSeconds }) => durationSeconds ?? []);
  return {
    arrivals: valid.length,
    inside: valid.filter((visit) => isStillInside(visit, context)).length,
    averageStaySeconds: stays.length > 0 ? Math.round(stays.reduce((sum, stay) => sum + stay, 0) / stays.length) : null,
    uncovered: valid.filter(({ admissionBasis }) => !isCovered(admissionBasis ?? "")).length,
  };
}

export function filterArrivals<Visit extends VisitFacts>(visits: readonly Visit[], filter: ArrivalFilter, context?: DayContext): Visit[] {
  const valid = withoutInvalid(visits);
  if (filter === "inside") return valid.filter((visit) => isStillInside(visit, context));
  if (filter === "uncovered") return valid.filter(({ admissionBasis }) => !isCoveredBasis(admissionBasis ?? ""));
  return valid;
}

export function latestArrivals<Visit extends VisitFacts>(visits: readonly Visit[], count = 5): Visit[] {
  return withoutInvalid(visits).slice(0, Math.max(0, count));
}

/** Never beyond today; there is no first day. */
export function stepDate(date: string, days: number, today: string): string {
  const stepped = shiftDate(date, days);
  return stepped > today ? today : stepped;
}

export function attendanceDayLabel(date: string, today: string): string {
  return date === today ? "Today" : formatDay(date);
}

export function logCountLine(count: number, date: string, today: string): string {
  return `${attendanceDayLabel(date, today)} · ${count} ${count === 1 ? "arrival" : "arrivals"}, newest first, up to 200 rows`;
}

/** Arrivals by the hour of the gym's own clock; a zone that the phone refuses counts as UTC. */
export function hourlyCounts(visits: readonly Pick<VisitFacts, "arrivedAt">[], timezone: string): number[] {
  const counts = new Array<number>(24).fill(0);
  const zone = safeZone(timezone);
  for (const { arrivedAt } of visits) {
    const arrival = Date.parse(arrivedAt);
    if (!Number.isNaN(arrival)) counts[zoneClockAt(arrival, zone).hour]! += 1;
  }
  return counts;
}

/** Several branches as one; `capped` when any list may have been cut. */
export function combineHourlyArrivals(
  days: readonly { visits: readonly VisitFacts[] }[],
  timezone: string,
): { counts: number[]; total: number; capped: boolean } {
  const counts = new Array<number>(24).fill(0);
  for (const { visits } of days) for (const [hour, count] of hourlyCounts(withoutInvalid(visits), timezone).entries()) counts[hour]! += count;
  return { counts, total: counts.reduce((sum, count) => sum + count, 0), capped: days.some(({ visits }) => visits.length >= ARRIVALS_DAY_LIMIT) };
}

export function hourLabels(): string[] {
  return Array.from({ length: 24 }, (_, hour) => String(hour).padStart(2, "0"));
}

export function previousWeek(date: string): string {
  return shiftDate(date, -7);
}

/** What a correction has invalidated, or the server refused, counts nowhere: whoever shows, offers or counts visits begins here. */
export function withoutInvalid<Visit extends Pick<VisitFacts, "invalid">>(visits: readonly Visit[]): Visit[] {
  return visits.filter(({ invalid }) => !invalid);
}
