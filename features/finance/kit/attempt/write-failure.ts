/*
 * Turns whatever a write threw into a kind, and the kind into the sentence that staff read. The
 * kind also decides whether the server's own words are passed on as the detail of that sentence.
 * Callers say whether an earlier request was left open, for then no sentence may claim that
 * nothing was saved.
 */
import { type FailureKind, readFailure } from "@/api/read-failure";

/** Only "ambiguous" leaves open whether the write was saved. One that was "overtaken" was not sent; all others the server has refused. */
export type FinanceWriteFailureKind = "unauthorized" | "forbidden" | "not-found" | "duplicate" | "invalid" | "overtaken" | "ambiguous";

export type FinanceWriteFailure = { kind: FinanceWriteFailureKind; message: string };

/**
 * No answer and a server error both leave open whether the write was carried out, so they share a
 * kind. The Record type demands an entry for each kind of failure that can be read.
 */
const KINDS: Record<FailureKind, FinanceWriteFailureKind> = {
  unauthorized: "unauthorized",
  forbidden: "forbidden",
  "not-found": "not-found",
  conflict: "duplicate",
  invalid: "invalid",
  "too-many": "invalid",
  "no-answer": "ambiguous",
  server: "ambiguous",
};

/**
 * Thrown by `lookFirst` in place of the write, and told apart by its class before the error is
 * read as an answer of the server.
 */
export class OvertakenError extends Error {}

export function classifyWriteError(error: unknown): FinanceWriteFailureKind {
  return error instanceof OvertakenError ? "overtaken" : KINDS[readFailure(error).kind];
}

const LONGEST_MESSAGE = 299;

/** The server's own sentence, where it helps staff to put the values right. */
export function serverDetailForWrite(kind: FinanceWriteFailureKind, error: unknown): string | null {
  if (kind !== "invalid" && kind !== "duplicate" && kind !== "not-found") return null;
  const { reason, message } = readFailure(error);
  // A reason is taken at any length. Without one, a message of 299 characters still passes, while
  // one of 300 becomes empty and so null.
  return reason || (message.length <= LONGEST_MESSAGE ? message : "") || null;
}

type CopyOptions = {
  detail?: string | null;
  /** An earlier request of the same attempt ended without a definite answer. */
  wasAmbiguous?: boolean;
};

const MAY_BE_SAVED = "An earlier attempt may already have been saved — check the records before trying again.";

export function writeFailureCopy(kind: FinanceWriteFailureKind, { detail, wasAmbiguous = false }: CopyOptions = {}): string {
  switch (kind) {
    case "ambiguous":
      return "This may have been saved. Retry sends the same request, so it cannot record twice.";
    case "unauthorized":
      return wasAmbiguous
        ? `Your staff session has expired. Sign in again. ${MAY_BE_SAVED}`
        : "Your staff session has expired. Sign in again — nothing is shown as saved.";
    case "forbidden":
      return wasAmbiguous
        ? `You do not have access for this action. ${MAY_BE_SAVED}`
        : "You do not have access for this action. Nothing was changed — ask the gym owner to grant it.";
    default:
      // Whatever is null, empty or false drops out: "invalid" with a detail after an unclear
      // request gives three sentences, without both just the first. The cases above leave only the
      // kinds that `REFUSED` has a sentence for.
      return [REFUSED[kind], detail, wasAmbiguous && MAY_BE_SAVED].filter(Boolean).join(" ");
  }
}

const REFUSED = {
  "not-found": "That record could not be found. It may have been closed or removed — refresh the list.",
  duplicate: "The server already holds a record for this request. Check the records before trying again — do not resend the same values as a new request.",
  invalid: "The server rejected these values. Fix the fields and send as a new request.",
  overtaken: "A part of this was recorded meanwhile. Check that it is not the same money.",
};
