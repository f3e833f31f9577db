/** A copy this old is filled again from the beginning. */
export const FULL_REFILL_AFTER_MS = 86_400_000;
export const SYNC_INTERVAL_MS = 900_000;
export const BACKOFF_BASE_MS = 2_000;
export const BACKOFF_MAX_MS = 300_000;
export const MAX_PAGES_PER_SYNC = 50;

export function shouldFullRefill(lastSyncedAtMs: number | null, nowMs: number): boolean {
  return lastSyncedAtMs === null || Number.isNaN(lastSyncedAtMs) || nowMs - lastSyncedAtMs >= FULL_REFILL_AFTER_MS;
}

/** 2 s, 4 s, 8 s … 256 s, then 5 minutes; nothing before the first failure. */
export function backoffDelayMs(failures: number): number {
  return failures <= 0 ? 0 : Math.min(BACKOFF_BASE_MS * 2 ** Math.min(failures - 1, 8), BACKOFF_MAX_MS);
}
