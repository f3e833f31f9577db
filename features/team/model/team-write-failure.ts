import { type FailureKind, readFailure } from "@/api/read-failure";

const REFUSED = "The change was refused. Check the details and try again.";

const COPY: Record<FailureKind, string> = {
  unauthorized: "Your staff session ended. Sign in again to continue.",
  forbidden: "You don't have access to change this.",
  "no-answer": "Needs internet. Connect to the internet and try again.",
  "not-found": "That record no longer exists. Refresh and retry.",
  conflict: "Someone else changed this first. Reload and check the latest values.",
  server: "The server could not confirm this. May have been saved — check before retrying; retry sends the same request.",
  invalid: REFUSED,
  "too-many": REFUSED,
};

/** Of a step that a run did not come to. */
export const notSentCopy = (text: string): string => `Not sent · ${text}`;

/** The last resort for a refused write whose reason no table names. */
export const teamWriteFailureCopy = (error: unknown): string => COPY[readFailure(error).kind];
