import { DATE_PATTERN } from "@/contracts/fields/typed-texts";
import { CHART_LOCALE } from "./money-format";

/** 12:00 UTC of a real `YYYY-MM-DD` date, in milliseconds; null for any other text. */
export function calendarDateMs(text: string): number | null {
  if (!DATE_PATTERN.test(text)) return null;
  const noon = new Date(`${text}T12:00:00.000Z`);
  return !Number.isNaN(noon.getTime()) && noon.toISOString().startsWith(text) ? noon.getTime() : null;
}

/** A chart's date or time label. Screens write dates and times with `display-dates` instead. */
export function formatTime(instant: Date | number | string, options: Intl.DateTimeFormatOptions = {}, locale = CHART_LOCALE, timeZone = "UTC"): string {
  const date = new Date(instant);
  if (Number.isNaN(date.getTime())) return "—";
  try {
    return new Intl.DateTimeFormat(locale, { timeZone, ...options }).format(date);
  } catch {
    return new Intl.DateTimeFormat(CHART_LOCALE, { ...options, timeZone: "UTC" }).format(date);
  }
}

/** A chart's label of a business date; a text that is no date comes back unchanged. */
export function formatDay(date: string, options: Intl.DateTimeFormatOptions = { day: "numeric", month: "short" }, locale = CHART_LOCALE): string {
  const noon = calendarDateMs(date);
  return noon === null ? date : formatTime(noon, { ...options, timeZone: "UTC" }, locale);
}
