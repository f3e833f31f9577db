/*
 * Words the age of the last sync in minutes or hours, and as a date once a full day has passed.
 */
import { gymTimeZone } from "@/ui/text/gym-time-zone";

const MINUTE_MS = 60_000;
const HOUR_MS = 3_600_000;
const DAY_MS = 86_400_000;

/** "3 min ago"; from a day on, the date as in 5 Mar. */
export function lastSyncedLabel(lastSyncedAtMs: number | null | undefined, nowMs: number): string {
  if (lastSyncedAtMs === null || lastSyncedAtMs === undefined) return "never synced";
  // A sync time later than `nowMs` gives age 0, hence "just now".
  const ageMs = Math.max(0, nowMs - lastSyncedAtMs);
  if (ageMs < MINUTE_MS) return "just now";
  // Rounded down: 119,000 ms is "1 min ago".
  if (ageMs < HOUR_MS) return `${Math.floor(ageMs / MINUTE_MS)} min ago`;
  if (ageMs < DAY_MS) return `${Math.floor(ageMs / HOUR_MS)} h ago`;
  return new Date(lastSyncedAtMs).toLocaleDateString("en-IN", { day: "numeric", month: "short", timeZone: gymTimeZone() });
}
