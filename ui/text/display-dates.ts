import { isKnownTimeZone, type ZoneClock, zoneClockAt } from "@/contracts/fields/zone-clock";
import { gymTimeZone } from "./gym-time-zone";

export const MONTHS = ["Jan", "Feb", "Mar", "Apr", "May", "Jun", "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"];
const NOTHING = "—";

type Instant = string | number | Date | null | undefined;

/** The zone whose clocks tell day and time: the gym's in front where no zone is named, the phone's own for null. */
type Zone = string | null | undefined;

/** 5 Mar 2024, from the first ten characters as written: an instant is not moved into any time zone. */
export function formatDay(date: string | null | undefined): string {
  return formatWrittenDate(date, ({ day, month, year }) => `${day} ${month} ${year}`);
}

/** 5 Mar 2024: the day of an instant. */
export function formatDayOf(instant: Instant, timeZone?: Zone): string {
  const clock = wallClock(instant, timeZone);
  return clock ? clockDay(clock) : NOTHING;
}

/** 5 Mar */
export function formatDayShort(date: string | null | undefined): string {
  return formatWrittenDate(date, ({ day, month }) => `${day} ${month}`);
}

/** 1 pm, for the hour 13. */
export function formatHour(hour: number): string {
  const inDay = ((hour % 24) + 24) % 24;
  return `${inDay % 12 || 12} ${inDay < 12 ? "am" : "pm"}`;
}

/** 9:05 am */
export function formatTime(instant: Instant, timeZone?: Zone): string {
  const clock = wallClock(instant, timeZone);
  return clock ? clockTime(clock) : NOTHING;
}

/** 5 Mar 2024, 9:05 am */
export function formatDateTime(instant: Instant, timeZone?: Zone): string {
  const clock = wallClock(instant, timeZone);
  return clock ? `${clockDay(clock)}, ${clockTime(clock)}` : NOTHING;
}

function formatWrittenDate(date: string | null | undefined, write: (parts: { day: number; month: string; year: number }) => string): string {
  if (!date) return NOTHING;
  const parts = /^(\d{4})-(\d{2})-(\d{2})/.exec(date);
  if (!parts) return date;
  return write({ day: Number(parts[3]), month: MONTHS[Number(parts[2]) - 1] ?? "", year: Number(parts[1]) });
}

type WallClock = Omit<ZoneClock, "second">;

function clockDay({ day, month, year }: WallClock): string {
  return `${day} ${MONTHS[month - 1] ?? ""} ${year}`;
}

function clockTime({ hour, minute }: WallClock): string {
  return `${hour % 12 || 12}:${String(minute).padStart(2, "0")} ${hour < 12 ? "am" : "pm"}`;
}

/** A zone that the phone does not know gives way to the phone's own. */
function wallClock(instant: Instant, timeZone: Zone = gymTimeZone()): WallClock | null {
  if (instant === null || instant === undefined || instant === "") return null;
  const date = new Date(instant);
  if (Number.isNaN(date.getTime())) return null;
  if (timeZone && isKnownTimeZone(timeZone)) return zoneClockAt(date, timeZone);
  return { year: date.getFullYear(), month: date.getMonth() + 1, day: date.getDate(), hour: date.getHours(), minute: date.getMinutes() };
}
