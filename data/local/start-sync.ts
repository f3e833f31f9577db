import { readUnsentOutboxSummary } from "@/data/outbox/outbox-db";
import { provideUnsentSummary } from "./scope-decisions";

/** Loaded by whatever starts pulls, a screen or the background task: from then on the engine knows what is not sent yet. */
provideUnsentSummary(readUnsentOutboxSummary);
