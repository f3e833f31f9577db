import { isRealCalendarDate } from "@/contracts/fields/calendar-date";
import { zoneClockAt } from "@/contracts/fields/zone-clock";
import { businessDateOf } from "./business-date";

/** What a wall clock in a time zone shows. */
export type WallClock = { date: string; time: string };

type ParsedTime = { ok: true; time: string } | { ok: false; error: string };

const TIME_ERROR = "Enter the arrival time as HH:MM, 24-hour.";

/** Takes 7:05, 07:05 and 705 as 07:05. */
export function parseMissedVisitTime(typed: string): ParsedTime {
  const [, hour, minute] = typed.trim().match(/^([0-9]{1,2}):?([0-9]{2})$/) ?? [];
  if (hour === undefined || Number(hour) > 23 || Number(minute) > 59) return { ok: false, error: TIME_ERROR };
  return { ok: true, time: `${hour.padStart(2, "0")}:${minute}` };
}

/**
 * The instant at which a gym's wall clock shows the date and time. Around a change of the clocks it is whatever three
 * corrections reach: a second one always lands elsewhere, and the phones of a gym must agree.
 */
export function businessLocalInstant(date: string, time: string, timeZone: string): string {
  const parsed = parseMissedVisitTime(time);
  if (!parsed.ok || !isRealCalendarDate(date)) throw new Error("invalid business-local arrival");
  const target = Date.parse(`${date}T${parsed.time}:00Z`);
  let guess = target;
  for (let corrections = 0; corrections < 3; corrections += 1) {
    const shown = wallClockAt(guess, timeZone);
    const difference = target - Date.parse(`${shown.date}T${shown.time}:00Z`);
    if (difference === 0) break;
    guess += difference;
  }
  return new Date(guess).toISOString();
}

/** Fails for an unknown time zone. */
export function wallClockAt(instantMs: number, timeZone: string): WallClock {
  const { hour, minute } = zoneClockAt(instantMs, timeZone);
  return { date: businessDateOf(instantMs, timeZone), time: [hour, minute].map((part) => String(part).padStart(2, "0")).join(":") };
}
