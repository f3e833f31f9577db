import { whenRead } from "@/api/saves";
import { attemptIdentity, type FinanceAttempt, type FinanceAttemptRow, getAttempt, mintAttemptKey, setAttempt, subscribeAttempt } from "./attempt-store";
import { classifyWriteError, type FinanceWriteFailure, isAmbiguousWriteFailure, serverDetailForWrite, writeFailureCopy } from "./write-failure";

export const FINANCE_WRITE_TIMEOUT_MS = 30_000;

export type FinanceAttemptIdentity = { accountId: string; businessId: string; command: string; targetId: string };

/** Sends the body together with the key, and completes once the server has answered. */
export type FinanceWrite<Payload> = (requestKey: string, payload: Payload) => Promise<unknown>;

/**
 * "ok": saved. "definite": refused, or there was nothing to retry. "ambiguous": held, outcome unclear; also when another
 * attempt was held already and nothing was sent. "pending": a request is still under way, nothing was sent.
 */
export type FinanceWriteResult = "ok" | "definite" | "ambiguous" | "pending";

export type FinanceAttemptCore<Payload> = {
  readonly identity: string;
  /** Shared by all screens with this identity; failure and validation belong to this one. */
  readonly attempt: FinanceAttempt<Payload> | null;
  readonly failure: FinanceWriteFailure | null;
  readonly validation: string | null;
  subscribe: (listener: () => void) => () => void;
  setValidation: (message: string | null) => void;
  send: (payload: Payload, rows: readonly FinanceAttemptRow[], write: FinanceWrite<Payload>) => Promise<FinanceWriteResult>;
  retry: (write: FinanceWrite<Payload>) => Promise<FinanceWriteResult>;
  startNew: () => void;
  /** Hears how a held attempt ends that another form has sent; its refusal becomes the failure of this one. */
  onEndElsewhere: (listener: (result: "ok" | "definite") => void) => () => void;
};

/**
 * One money write at a time for an identity, recorded at most once.
 *
 * none → send → "pending" → saved or refused: none · no clear answer, or none within 30 s: "ambiguous" → retry, with the same
 * key and body → "pending" …, or start anew → none.
 *
 * Nothing may wait between the look for a held attempt and the storing of the new one: two taps would both be sent.
 */
export function createFinanceAttemptCore<Payload>({ accountId, businessId, command, targetId }: FinanceAttemptIdentity): FinanceAttemptCore<Payload> {
  const identity = attemptIdentity(accountId, businessId, command, targetId);
  const listeners = new Set<() => void>();
  let failure: FinanceWriteFailure | null = null;
  let validation: string | null = null;

  const held = () => getAttempt(identity) as FinanceAttempt<Payload> | null;
  const notify = () => {
    for (const listener of [...listeners]) listener();
  };

  async function run(attempt: FinanceAttempt<Payload>, write: FinanceWrite<Payload>, wasAmbiguous: boolean): Promise<FinanceWriteResult> {
    setAttempt(identity, { ...attempt, state: "pending" });
    notify();
    const outcome = await runWrite(() => write(attempt.requestKey, attempt.payload), FINANCE_WRITE_TIMEOUT_MS);
    if (outcome === "ok") await whenRead();
    const kind = outcome === "ok" ? null : outcome === "timeout" ? "ambiguous" : classifyWriteError(outcome.error);
    const isOpen = kind !== null && isAmbiguousWriteFailure(kind);
    if (kind && !isOpen && typeof outcome === "object") {
      failure = { kind, message: writeFailureCopy(kind, { detail: serverDetailForWrite(kind, outcome.error), wasAmbiguous }) };
    }
    // Another request may stand here by now; the outcome of this one must not touch it.
    if (held()?.requestKey === attempt.requestKey) {
      if (isOpen) setAttempt(identity, { ...attempt, state: "ambiguous" });
      else setAttempt(identity, null, { sentBy: listeners, failure });
    }
    notify();
    if (isOpen) return "ambiguous";
    return kind ? "definite" : "ok";
  }

  return {
    identity,
    get attempt() {
      return held();
    },
    get failure() {
      return failure;
    },
    get validation() {
      return validation;
    },
    subscribe(listener) {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
    setValidation(message) {
      validation = message;
      notify();
    },
    async send(payload, rows, write) {
      if (held()) return "ambiguous";
      failure = null;
      validation = null;
      return run({ requestKey: mintAttemptKey(command), payload, rows, state: "pending" }, write, false);
    },
    async retry(write) {
      const attempt = held();
      if (!attempt) return "definite";
      if (attempt.state === "pending") return "pending";
      failure = null;
      return run(attempt, write, true);
    },
    startNew() {
      failure = null;
      validation = null;
      setAttempt(identity, null);
      notify();
    },
    onEndElsewhere: (listener) =>
      subscribeAttempt(identity, (end) => {
        if (!end || end.sentBy === listeners) return;
        failure = end.failure;
        notify();
        listener(failure ? "definite" : "ok");
      }),
  };
}

/** The request is never cancelled: an answer after the time-out is dropped. */
async function runWrite(write: () => Promise<unknown>, timeoutMs: number): Promise<"ok" | "timeout" | { error: unknown }> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const late = new Promise<"timeout">((resolve) => {
    timer = setTimeout(() => resolve("timeout"), timeoutMs);
  });
  const answer = async () => {
    try {
      await write();
      return "ok" as const;
    } catch (error) {
      return { error };
    }
  };
  const outcome = await Promise.race([answer(), late]);
  clearTimeout(timer);
  return outcome;
}
