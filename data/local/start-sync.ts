import "./background-sync";
import { readUnsentOutboxSummary } from "@/data/outbox/outbox-db";
import { provideUnsentSummary } from "./scope-decisions";

/** The application's entry loads this before any screen: a background run can then begin, and knows what is not sent yet. */
provideUnsentSummary(readUnsentOutboxSummary);
