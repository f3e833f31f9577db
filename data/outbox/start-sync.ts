import { provideUnsentSummary } from "@/data/local/scopes/scope-decisions";
import { pullAfterSaves } from "@/data/local/sync/pull-after-saves";
import { readUnsentOutboxSummary } from "./outbox-db";
import { sendWaitingSaves } from "./send-waiting";

let isStarted = false;

/** Called by whatever begins pulls or keeps a save: from then on the engine knows what is not sent yet, and it is sent. */
export function startSync(): void {
  if (isStarted) return;
  isStarted = true;
  provideUnsentSummary(readUnsentOutboxSummary);
  pullAfterSaves();
  sendWaitingSaves();
}
