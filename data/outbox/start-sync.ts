import { provideUnsentSummary } from "@/data/local/scopes/scope-decisions";
import { pullAfterSaves } from "@/data/local/sync/pull-after-saves";
import { readUnsentOutboxSummary } from "./outbox-db";
import { sendWaitingSaves } from "./send-waiting";

let isStarted = false;

/**
 * When this phone syncs:
 * - while a gym's sync line is on screen: send, pull and send again, at once, every 15 minutes, when the application or the network
 *   comes back, and at a press (`watchSync`)
 * - after each save of staff: a pull (`pullAfterSaves`)
 * - while anything waits here: that is sent, now and then and as soon as the server answers anybody (`sendWaitingSaves`)
 * - in the background of a phone: a pull, as often as the system lets it (`runBackgroundSync`)
 *
 * Called by whatever begins pulls or keeps a save. From then on the engine also knows what is not sent yet.
 */
export function startSync(): void {
  if (isStarted) return;
  isStarted = true;
  provideUnsentSummary(readUnsentOutboxSummary);
  pullAfterSaves();
  sendWaitingSaves();
}
