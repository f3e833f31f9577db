import { provideUnsentSummary } from "@/data/local/scopes/scope-decisions";
import { pullAfterSaves } from "@/data/local/sync/pull-after-saves";
import { readUnsentOutboxSummary } from "./outbox-db";

let isStarted = false;

/** Called by whatever begins pulls, a screen or the background task: from then on the engine knows what is not sent yet. */
export function startSync(): void {
  if (isStarted) return;
  isStarted = true;
  provideUnsentSummary(readUnsentOutboxSummary);
  pullAfterSaves();
}
