import { zoneClockAt } from "@/contracts/fields/zone-clock";

/** A day of a gym in its own time zone, "YYYY-MM-DD". Such texts compare in the order of time. */
export type BusinessDate = string;

const DAY = 86_400_000;
const QUARTER_HOUR = 900_000;

const offsets = new Map<string, number>();

/** The day on which an instant falls in that zone. */
export function businessDateAt(instant: string | number, timezone: string): BusinessDate {
  const time = typeof instant === "number" ? instant : Date.parse(instant);
  return dateText(time + offsetAt(time, timezone));
}

/** The first instant of a day in that zone, in milliseconds. */
export function startOfDay(date: BusinessDate, timezone: string): number {
  const midnight = Date.parse(`${date}T00:00:00Z`);
  // Where clocks change at midnight, only one of the two offsets leads into the day.
  const candidates = [midnight - DAY, midnight + DAY].map((time) => midnight - offsetAt(time, timezone)).sort((a, b) => a - b);
  return candidates.find((time) => businessDateAt(time, timezone) === date) ?? (candidates[1] as number);
}

/** The last millisecond of a day in that zone. */
export function endOfDay(date: BusinessDate, timezone: string): number {
  return startOfDay(addDays(date, 1), timezone) - 1;
}

/** Tells which instants fall on the days from the first to the last, both included; asks no calendar for each of them. */
export function withinDays({ from, to }: { from: BusinessDate; to: BusinessDate }, timezone: string): (instant: string) => boolean {
  const [start, end] = [startOfDay(from, timezone), endOfDay(to, timezone)];
  return (instant) => {
    const time = Date.parse(instant);
    return start <= time && time <= end;
  };
}

export function addDays(date: BusinessDate, days: number): BusinessDate {
  return dateText(Date.parse(`${date}T00:00:00Z`) + days * DAY);
}

export function daysBetween(from: BusinessDate, to: BusinessDate): number {
  return Math.round((Date.parse(`${to}T00:00:00Z`) - Date.parse(`${from}T00:00:00Z`)) / DAY);
}

/** The given day of the month that lies so many months later, or that month's last day when it is shorter. */
export function dayOfLaterMonth(date: BusinessDate, months: number, day: number): BusinessDate {
  const reached = new Date(`${date.slice(0, 7)}-01T00:00:00Z`);
  reached.setUTCMonth(reached.getUTCMonth() + months + 1, 0);
  reached.setUTCDate(Math.min(day, reached.getUTCDate()));
  return dateText(reached.getTime());
}

function dateText(time: number): BusinessDate {
  return new Date(time).toISOString().slice(0, 10);
}

/** No zone changes its offset within a quarter of an hour of UTC, so one answer serves for all of it. */
function offsetAt(time: number, timezone: string): number {
  const quarter = Math.floor(time / QUARTER_HOUR);
  const key = `${timezone}/${quarter}`;
  const known = offsets.get(key);
  if (known !== undefined) return known;
  const start = quarter * QUARTER_HOUR;
  const { year, month, day, hour, minute, second } = zoneClockAt(start, timezone);
  const local = Date.UTC(year, month - 1, day, hour, minute, second);
  if (offsets.size > 100_000) offsets.clear();
  offsets.set(key, local - start);
  return local - start;
}
