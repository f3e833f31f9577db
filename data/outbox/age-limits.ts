/*
 * Tells when a queued arrival is too old to send, by calendar days in the gym's zone or by elapsed
 * time; unusable times never count as too old.
 */
import { isKnownTimeZone } from "@/contracts/fields/zone-clock";
import { businessDateOf, daysBetween } from "@/data/local/business-date";

export const OFFLINE_CHECKIN_HARD_OVERFLOW_DAYS = 7;
export const RETROSPECTIVE_HARD_OVERFLOW_DAYS = 8;

const DAY_MS = 86_400_000;

/** Without a known time zone nothing is too old: the server decides. */
export function isCheckInWindowOverflow(tapMs: number, nowMs: number, timeZone: string | null | undefined): boolean {
  if (!Number.isFinite(tapMs) || !Number.isFinite(nowMs) || !timeZone || !isKnownTimeZone(timeZone)) return false;
  try {
    // Dates count, not hours: a tap on the 1st passes until the end of the 8th.
    return daysBetween(businessDateOf(tapMs, timeZone), businessDateOf(nowMs, timeZone)) > OFFLINE_CHECKIN_HARD_OVERFLOW_DAYS;
  } catch {
    return false;
  }
}

export function isHardWindowOverflow(arrivalMs: number, nowMs: number): boolean {
  // Exactly 691,200,000 ms still passes.
  return Number.isFinite(arrivalMs) && Number.isFinite(nowMs) && nowMs - arrivalMs > RETROSPECTIVE_HARD_OVERFLOW_DAYS * DAY_MS;
}
