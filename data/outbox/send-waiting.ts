import type { Scope } from "@/data/local/scopes/scope-store";
import { getActiveScope, readActiveScope } from "@/data/local/sync/sync-state";
import { isInForeground } from "@/platform/device/application-state";
import { askUntilAnswered } from "@/platform/network/ask-again";
import { subscribeAnswered } from "@/platform/network/silent-connection";
import { subscribeOutboxChanges } from "./outbox-changes";
import { readOutboxCountsForScope, triggerOutboxReplay } from "./outbox-db";

/**
 * From now on what waits on this phone for the open gym is sent now and then, and at once when the server answers anybody, whatever staff
 * look at. Gives the function that ends it.
 */
export function sendWaitingSaves(): () => void {
  let isSending = false;
  return subscribeOutboxChanges(async () => {
    if (isSending) return;
    isSending = true;
    const scope = getActiveScope() ?? (await readActiveScope());
    if (scope && (await isWaiting(scope))) await sendUntilAnswered(scope);
    isSending = false;
  });
}

async function isWaiting(scope: Scope): Promise<boolean> {
  return (await readOutboxCountsForScope(scope)).pending > 0;
}

/** Ends also when the gym is no longer open, or its session has ended: whoever opens it again sends anew. */
async function sendUntilAnswered(scope: Scope): Promise<void> {
  let stops: (() => void)[] = [];
  await new Promise<void>((end) => {
    const send = async () => {
      const result = await triggerOutboxReplay(scope).catch(() => null);
      if (result?.status === "inactive" || result?.status === "auth-expired" || !(await isWaiting(scope))) end();
      return result !== null && result.sent > 0;
    };
    stops = [askUntilAnswered(send), subscribeAnswered(() => isInForeground() && void send())];
  });
  for (const stop of stops) stop();
}
