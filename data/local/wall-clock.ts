/** What a wall clock in a time zone shows. */
export type WallClock = { date: string; time: string };

type ParsedTime = { ok: true; time: string } | { ok: false; error: string };

const TIME_ERROR = "Enter the arrival time as HH:MM, 24-hour.";

const formatters = new Map<string, Intl.DateTimeFormat>();

/** Takes 7:05, 07:05 and 705 as 07:05. */
export function parseMissedVisitTime(typed: string): ParsedTime {
  const [, hour, minute] = typed.trim().match(/^([0-9]{1,2}):?([0-9]{2})$/) ?? [];
  if (hour === undefined || Number(hour) > 23 || Number(minute) > 59) return { ok: false, error: TIME_ERROR };
  return { ok: true, time: `${hour.padStart(2, "0")}:${minute}` };
}

export function isCalendarDate(text: string): boolean {
  const [, year, month, day] = text.match(/^([0-9]{4})-([0-9]{2})-([0-9]{2})$/)?.map(Number) ?? [];
  if (year === undefined || !month || !day || month > 12) return false;
  const date = new Date(0);
  date.setUTCFullYear(year, month - 1, day);
  return date.getUTCMonth() === month - 1 && date.getUTCDate() === day;
}

/**
 * The instant at which a gym's wall clock shows the date and time. Around a change of the clocks it is whatever three
 * corrections reach: a second one always lands elsewhere, and the phones of a gym must agree.
 */
export function businessLocalInstant(date: string, time: string, timeZone: string): string {
  const parsed = parseMissedVisitTime(time);
  if (!parsed.ok || !isCalendarDate(date)) throw new Error("invalid business-local arrival");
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
  const parts: Partial<Record<Intl.DateTimeFormatPartTypes, string>> = {};
  for (const { type, value } of formatterOf(timeZone).formatToParts(instantMs)) parts[type] = value.padStart(2, "0");
  // Some script engines call midnight hour 24.
  const hour = parts.hour === "24" ? "00" : parts.hour;
  return { date: `${parts.year?.padStart(4, "0")}-${parts.month}-${parts.day}`, time: `${hour}:${parts.minute}` };
}

function formatterOf(timeZone: string): Intl.DateTimeFormat {
  let formatter = formatters.get(timeZone);
  if (!formatter) {
    formatter = new Intl.DateTimeFormat("en-US", {
      timeZone,
      calendar: "gregory",
      numberingSystem: "latn",
      hourCycle: "h23",
      year: "numeric",
      month: "2-digit",
      day: "2-digit",
      hour: "2-digit",
      minute: "2-digit",
    });
    formatters.set(timeZone, formatter);
  }
  return formatter;
}
