import { newRequestKey } from "@/api/request-key";
import { whenRead } from "@/api/saves";
import { getStaffShift } from "@/api/session-epoch";
import { countSave } from "@/data/saves/saves-under-way";
import { withTimeout } from "@/data/saves/write-attempts";
import { attemptIdentity, type FinanceAttempt, type FinanceAttemptRow, getAttempt, setAttempt } from "./finance-attempt-store";
import { addShownForm, type ShownForm, shownForms, tellWhoLeft } from "./shown-forms";
import { classifyWriteError, type FinanceWriteFailure, type FinanceWriteFailureKind, serverDetailForWrite, writeFailureCopy } from "./write-failure";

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
  /**
   * The last request was refused, or given up with its outcome unknown, and nothing was entered since: until then the form follows the
   * newest records.
   */
  readonly beginsAnew: boolean;
  subscribe: (listener: () => void) => () => void;
  setValidation: (message: string | null) => void;
  /** Something was typed or chosen. */
  noteEntry: () => void;
  /**
   * Sends nothing, and says why: a colleague has changed what the form was typed on, of which the server would say nothing. The next press
   * sends it.
   */
  holdBack: (message: string) => void;
  send: (payload: Payload, rows: readonly FinanceAttemptRow[], write: FinanceWrite<Payload>) => Promise<FinanceWriteResult>;
  retry: (write: FinanceWrite<Payload>) => Promise<FinanceWriteResult>;
  startNew: () => void;
  /** For the form that shows it, until the function that comes back is called: whichever form has sent the write, this one says how it ends. */
  showIn: (form: Pick<ShownForm, "action" | "about" | "isShown" | "isInFront"> & { onSaved: () => void }) => () => void;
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
  let beginsAnew = false;

  const held = () => getAttempt(identity) as FinanceAttempt<Payload> | null;
  const notify = () => {
    for (const listener of [...listeners]) listener();
  };
  const end = (problem: FinanceWriteFailure | null) => {
    failure = problem;
    beginsAnew = problem !== null;
  };

  async function run(attempt: FinanceAttempt<Payload>, write: FinanceWrite<Payload>, wasAmbiguous: boolean): Promise<FinanceWriteResult> {
    const [sender] = shownForms(identity);
    const shift = getStaffShift();
    setAttempt(identity, { ...attempt, state: "pending" });
    notify();
    const { kind, detail } = await countSave(outcomeOf(() => write(attempt.requestKey, attempt.payload)));
    const isUnclear = kind === "ambiguous";
    // An answer stands beside the newest records, which may have no place for the form any more: it hears of it all the same.
    const waiting = shownForms(identity);
    if (!isUnclear) await whenRead();
    const problem = kind && { kind, message: writeFailureCopy(kind, { detail, wasAmbiguous }) };
    end(isUnclear ? null : problem);
    // Another request may stand here by now; the outcome of this one must not touch it.
    if (held()?.requestKey === attempt.requestKey) {
      setAttempt(identity, isUnclear ? { ...attempt, state: "ambiguous" } : null);
      if (!isUnclear) for (const form of new Set([...waiting, ...shownForms(identity)])) form.onEnd(failure);
    }
    notify();
    const isTold = () => shownForms(identity).some((form) => form.isInFront() && (isUnclear || form.failure() === problem));
    if (problem && sender) {
      const told = isUnclear ? { kind, message: `${problem.message} To retry, open the form again.` } : problem;
      void tellWhoLeft({
        shift,
        action: sender.action(),
        about: sender.about(),
        problem: told,
        mayBeSaved: isUnclear || wasAmbiguous,
        rows: attempt.rows,
        isTold,
      });
    }
    return isUnclear ? "ambiguous" : problem ? "definite" : "ok";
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
    get beginsAnew() {
      return beginsAnew;
    },
    subscribe(listener) {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
    setValidation(message) {
      validation = message;
      notify();
    },
    noteEntry() {
      // What was missing may stand there now; the next press says so if not.
      validation = null;
      beginsAnew = false;
      notify();
    },
    holdBack(message) {
      failure = null;
      validation = message;
      beginsAnew = true;
      notify();
    },
    async send(payload, rows, write) {
      if (held()) return "ambiguous";
      end(null);
      validation = null;
      return run({ requestKey: newRequestKey(command), payload, rows, state: "pending" }, write, false);
    },
    async retry(write) {
      const attempt = held();
      if (!attempt) return "definite";
      if (attempt.state === "pending") return "pending";
      end(null);
      return run(attempt, write, true);
    },
    startNew() {
      beginsAnew = true;
      failure = null;
      validation = null;
      setAttempt(identity, null);
      notify();
    },
    showIn: ({ onSaved, ...form }) =>
      addShownForm(identity, {
        ...form,
        failure: () => failure,
        onEnd(problem) {
          end(problem);
          notify();
          if (!problem) onSaved();
        },
      }),
  };
}

type Outcome = { kind: FinanceWriteFailureKind | null; detail?: string | null };

/** The request is never cancelled: an answer after the time-out is dropped. */
async function outcomeOf(write: () => Promise<unknown>): Promise<Outcome> {
  try {
    await withTimeout(write(), FINANCE_WRITE_TIMEOUT_MS);
    return { kind: null };
  } catch (error) {
    const kind = classifyWriteError(error);
    return { kind, detail: serverDetailForWrite(kind, error) };
  }
}
