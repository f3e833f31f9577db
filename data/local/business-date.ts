import { isKnownTimeZone, zoneClockAt } from "@/contracts/fields/zone-clock";

const DAY_MS = 86_400_000;

/** The calendar date, YYYY-MM-DD, that a wall clock in the zone shows. Fails for an unknown zone. */
export function businessDateOf(instant: Date | number, timeZone: string): string {
  const { year, month, day } = zoneClockAt(instant, timeZone);
  return [String(year).padStart(4, "0"), ...[month, day].map((part) => String(part).padStart(2, "0"))].join("-");
}

/** Today's date at the gym; the UTC date for a zone that this phone does not know. Screens take it from `useBusinessToday`. */
export function businessToday(timeZone: string): string {
  return businessDateOf(Date.now(), safeZone(timeZone));
}

/** The zone itself, or UTC for one that this phone does not know: it may be older than the zone's name. */
export function safeZone(timeZone: string): string {
  return isKnownTimeZone(timeZone) ? timeZone : "UTC";
}

/** The date so many days later; fails when the text is no date. */
export function shiftDate(date: string, days: number): string {
  const [year, month, day] = date.split("-").map(Number) as [number, number, number];
  return new Date(Date.UTC(year, month - 1, day + days)).toISOString().slice(0, 10);
}

/** Whole days from the first date to the second; NaN when either text is no date. */
export function daysBetween(from: string, to: string): number {
  return Math.round((Date.parse(`${to}T00:00:00Z`) - Date.parse(`${from}T00:00:00Z`)) / DAY_MS);
}

/** Noon UTC is the same calendar day in India, so the display never slips by one. */
export function formatBusinessDate(date: string): string {
  return displayFormatter().format(new Date(`${date}T12:00:00Z`));
}

export function formatDuration(totalSeconds: number): string {
  const seconds = Math.max(0, Math.floor(totalSeconds));
  const hours = Math.floor(seconds / 3600);
  const minutes = Math.floor((seconds % 3600) / 60);
  if (hours > 0) return `${hours} h ${minutes} min`;
  return minutes > 0 ? `${minutes} min` : `${seconds} s`;
}

let cachedDisplayFormatter: Intl.DateTimeFormat | undefined;

function displayFormatter(): Intl.DateTimeFormat {
  cachedDisplayFormatter ??= new Intl.DateTimeFormat("en-IN", { timeZone: "Asia/Kolkata", day: "numeric", month: "short", year: "numeric" });
  return cachedDisplayFormatter;
}
