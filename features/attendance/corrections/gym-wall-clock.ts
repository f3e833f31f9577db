import { isRealCalendarDate } from "@/contracts/fields/calendar-date";
import { isKnownTimeZone } from "@/contracts/fields/zone-clock";
import { businessLocalInstant, type WallClock, wallClockAt } from "@/data/local/wall-clock";

/** Stricter than the times of missed visits: only HH:MM with two digits each, and no blanks. */
export function isValidBusinessWallClock(date: string, time: string, timeZone: string): boolean {
  return isRealCalendarDate(date) && /^([01][0-9]|2[0-3]):[0-5][0-9]$/.test(time) && isKnownTimeZone(timeZone);
}

/** The instant at which the gym's clock shows the date and time; nothing when they are none. */
export function businessWallClockToIso(date: string, time: string, timeZone: string): string | null {
  return isValidBusinessWallClock(date, time, timeZone) ? businessLocalInstant(date, time, timeZone) : null;
}

export function isoToBusinessWallClock(instant: string, timeZone: string): WallClock | null {
  const instantMs = Date.parse(instant);
  return Number.isNaN(instantMs) || !isKnownTimeZone(timeZone) ? null : wallClockAt(instantMs, timeZone);
}

/** 09:30 */
export function formatGymTime(instant: string, timeZone: string): string {
  return format(instant, timeZone, { hour: "2-digit", minute: "2-digit", hourCycle: "h23" });
}

/** 16 Nov, 09:30 */
export function formatGymDateTime(instant: string, timeZone: string): string {
  return format(instant, timeZone, { day: "2-digit", month: "short", hour: "2-digit", minute: "2-digit", hourCycle: "h23" });
}

function format(instant: string, timeZone: string, options: Intl.DateTimeFormatOptions): string {
  const instantMs = Date.parse(instant);
  if (Number.isNaN(instantMs)) return "—";
  return isKnownTimeZone(timeZone) ? new Intl.DateTimeFormat("en-GB", { ...options, timeZone }).format(instantMs) : instant;
}
