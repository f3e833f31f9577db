import { provideUnsentSummary } from "@/data/local/scopes/scope-decisions";
import { pullAfterSaves } from "@/data/local/sync/pull-after-saves";
import { readUnsentOutboxSummary } from "./outbox-db";

/** Loaded by whatever starts pulls, a screen or the background task: from then on the engine knows what is not sent yet. */
provideUnsentSummary(readUnsentOutboxSummary);
pullAfterSaves();
