/**
 * Puts into words how long after the tap an offline visit was stored. The label, the short text
 * and the title share the same two steps, first the difference in milliseconds and then its
 * largest fitting unit, so they cannot disagree.
 */
const MINUTE_MS = 60_000;

type Instant = string | null | undefined;
type Delay = { count: number; unit: "minute" | "hour" | "day" };

export const offlineChipLabel = "Recorded offline";

/** How much later the server stored a visit: "Synced 5 minutes later"; nothing when it has not said so. */
export function syncDelayLabel(arrivedAt: Instant, syncedAt: Instant): string {
  const delayMs = delayOf(arrivedAt, syncedAt);
  if (delayMs === null) return "";
  // Negative delays end here too: -10 seconds reads as "moments later", not as a count below zero.
  if (delayMs < MINUTE_MS) return "Synced moments later";
  const { count, unit } = inLargestUnit(delayMs);
  return `Synced ${count} ${unit}${count === 1 ? "" : "s"} later`;
}

export function offlineChipShortText(arrivedAt: Instant, syncedAt: Instant): string {
  const delayMs = delayOf(arrivedAt, syncedAt);
  if (delayMs === null || delayMs < MINUTE_MS) return "Offline";
  const { count, unit } = inLargestUnit(delayMs);
  return `Offline · +${count} ${{ minute: "min", hour: "h", day: "d" }[unit]}`;
}

export function offlineChipTitle(arrivedAt: Instant, syncedAt: Instant): string {
  const delay = syncDelayLabel(arrivedAt, syncedAt);
  return delay
    ? `Recorded offline. ${delay}. The arrival is the real tap time; the server stored the visit after the staff app reconnected.`
    : "Recorded on the staff app while it was offline; the arrival is the real tap time.";
}

function delayOf(arrivedAt: Instant, syncedAt: Instant): number | null {
  // A time that is missing or unreadable turns the difference into NaN, so one test covers both
  // arguments.
  const delayMs = Date.parse(syncedAt ?? "") - Date.parse(arrivedAt ?? "");
  return Number.isNaN(delayMs) ? null : delayMs;
}

/** Rounded before the unit is chosen: 59.5 minutes are an hour. */
function inLargestUnit(delayMs: number): Delay {
  const minutes = Math.round(delayMs / MINUTE_MS);
  if (minutes < 60) return { count: minutes, unit: "minute" };
  // Rounded afresh from the milliseconds, not from the minutes: 23.5 hours are 1410 minutes, round
  // to 24 hours and so move on to 1 day.
  const hours = Math.round(delayMs / (60 * MINUTE_MS));
  return hours < 24 ? { count: hours, unit: "hour" } : { count: Math.round(delayMs / (24 * 60 * MINUTE_MS)), unit: "day" };
}
