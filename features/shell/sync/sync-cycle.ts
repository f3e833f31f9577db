import { hasSignedOut } from "@/auth/staff-session";
import type { Scope } from "@/data/local/scopes/scope-store";
import { pullNow } from "@/data/local/sync/sync-engine";
import { triggerOutboxReplay } from "@/data/outbox/outbox-db";
import { readSnapshot } from "./read-snapshot";

/**
 * Sends what waits, pulls, and sends again what the pull made sendable. A failure of one step stops none of the others:
 * the engine tells the screens how each ended. Runs that overlap join in the engine and in the outbox.
 * One pull brings 25,000 rows at most, so a large gym takes several rounds, each of which has to bring something.
 */
export async function runSyncCycle(scope: Scope): Promise<void> {
  let before = await readSnapshot(scope);
  for (;;) {
    for (const step of [sendWaiting, pullNow, sendWaiting]) {
      if (hasSignedOut()) return;
      await step(scope).catch(() => undefined);
    }
    const after = await readSnapshot(scope);
    if (!after.snapshotInProgress || after.cursor === before.cursor) return;
    before = after;
  }
}

/** One run takes 50 saves at most; the rest of a long day without a network must not wait for the next cycle. */
async function sendWaiting(scope: Scope): Promise<void> {
  for (;;) {
    const { status, sent, needsAttention } = await triggerOutboxReplay(scope);
    if (status !== "done" || sent + needsAttention === 0 || hasSignedOut()) return;
  }
}
