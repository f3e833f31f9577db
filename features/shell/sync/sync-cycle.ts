import { hasSignedOut } from "@/auth/staff-session";
import type { Scope } from "@/data/local/scope-store";
import { pullNow } from "@/data/local/sync-engine";
import { triggerOutboxReplay } from "@/data/outbox/outbox-db";

/**
 * Sends what waits, pulls, and sends again what the pull made sendable. A failure of one step stops none of the others:
 * the engine tells the screens how each ended. Runs that overlap join in the engine and in the outbox.
 */
export async function runSyncCycle(scope: Scope): Promise<void> {
  for (const step of [triggerOutboxReplay, pullNow, triggerOutboxReplay]) {
    if (hasSignedOut()) return;
    await step(scope).catch(() => undefined);
  }
}
