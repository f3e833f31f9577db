import { isRealCalendarDate } from "@/contracts/fields/calendar-date";
import { businessLocalInstant } from "@/data/local/wall-clock";
import { gymTimeZone } from "@/ui/text/gym-time-zone";

const DATE_AND_TIME = /^((\d{4})-(\d{2})-(\d{2}))[T ]((\d{2}):(\d{2}))(?::(\d{2}))?$/;

/**
 * The instant of a typed date and time such as 2026-11-19 14:30, by the gym's clocks; null for an empty text. The
 * phone's own zone stands in while the gym's is not known.
 */
export function parseMoneyAt(text: string): { ok: true; iso: string | null } | { ok: false } {
  const typed = text.trim();
  if (!typed) return { ok: true, iso: null };
  const [, date = "", year, month, day, time = "", hour, minute, second = "0"] = DATE_AND_TIME.exec(typed) ?? [];
  if (!isRealCalendarDate(date) || Number(year) < 100 || Number(hour) > 23 || Number(minute) > 59 || Number(second) > 59) return { ok: false };
  const timeZone = gymTimeZone();
  const toMinute = timeZone
    ? Date.parse(businessLocalInstant(date, time, timeZone))
    : new Date(Number(year), Number(month) - 1, Number(day), Number(hour), Number(minute)).getTime();
  return { ok: true, iso: new Date(toMinute + Number(second) * 1000).toISOString() };
}

/** `what` names the fields in the sentence: "money date and time". */
export function requireMoneyAt(text: string, what: string): { error: null; iso: string } | { error: string; iso: null } {
  const read = parseMoneyAt(text);
  return read.ok && read.iso ? { error: null, iso: read.iso } : { error: `Enter the ${what}, e.g. 2026-11-19 14:30.`, iso: null };
}
