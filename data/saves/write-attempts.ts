import { tellOfHeldSaves } from "@/api/held-saves";
import { readFailure } from "@/api/read-failure";

/**
 * Writes whose outcome nobody knows, so that exactly the same request can be sent again: the server answers a repeated key
 * with its first outcome. An attempt lives for ten minutes from its first arming, in memory alone; retries never extend it.
 */
export type WriteAttempt<Payload = unknown, Facts = unknown> = {
  readonly requestKey: string;
  /** Frozen throughout. */
  readonly payload: Payload;
  readonly armedAt: number;
  /** What was there before it, for a form that finds it held (see `hasCome`). Null where that is not known. */
  readonly before: Facts | null;
};

export const attemptTtlMs = 600_000;
export const writeTimeoutMs = 30_000;

/** True as long as the attempt is held. */
const SAME_REQUEST = " Retry sends the same request.";

export const ambiguousSaveCopy = `May have been saved — check before retrying.${SAME_REQUEST}`;
export const ambiguousSendCopy = `May have been sent — check the list before retrying.${SAME_REQUEST}`;

/** What is left to say once the next try would be another request. */
export function lookFirstCopy(copy: string): string {
  return copy.replace(SAME_REQUEST, "");
}

/** For somebody who has signed in again: the server refuses whatever comes without a session. */
export const sessionEndedCopy = "This was not saved, because your session had ended. Enter it again.";

const attempts = new Map<string, WriteAttempt>();
tellOfHeldSaves(() => [...attempts.keys()].some((scope) => peekAttempt(scope)));

type AttemptSubject = {
  accountId: string;
  businessId: string;
  command: string;
  /** What is written to; with a fingerprint of the draft where a changed draft counts as another write. */
  entity: string;
};

export function attemptScope({ accountId, businessId, command, entity }: AttemptSubject): string {
  return [accountId, businessId, command, entity].join(":");
}

type Arming<Payload, Facts> = {
  scope: string;
  /** Begins the scopes of all values of a setting. A value that comes back is another write: the next one ends what is held. */
  setting?: string;
  mint: () => string;
  build: (requestKey: string) => Payload;
  before?: Facts | null;
  now?: number;
};

/** The held attempt as it was first built, whatever the draft says now; else a new one. */
export function armAttempt<Payload, Facts>(arming: Arming<Payload, Facts>): WriteAttempt<Payload, Facts> {
  const { scope, setting, mint, build, before = null, now = Date.now() } = arming;
  const held = peekAttempt(scope, now);
  if (held) return held as WriteAttempt<Payload, Facts>;
  for (const other of attempts.keys()) if (setting && other.startsWith(setting)) attempts.delete(other);
  const requestKey = mint();
  const attempt = Object.freeze({ requestKey, payload: freezeDeep(build(requestKey)), armedAt: now, before });
  attempts.set(scope, attempt);
  return attempt;
}

export function peekAttempt(scope: string, now: number = Date.now()): WriteAttempt | null {
  const held = attempts.get(scope);
  if (held && now - held.armedAt <= attemptTtlMs) return held;
  attempts.delete(scope);
  return null;
}

export function clearAttempt(scope: string): void {
  attempts.delete(scope);
}

export class WriteTimeoutError extends Error {
  readonly timedOut = true;

  constructor(message = "Tovrek did not answer in time.") {
    super(message);
    this.name = "WriteTimeoutError";
  }
}

/** Stops waiting, not the call: a late answer changes nothing on the phone. */
export async function withTimeout<Result>(call: Promise<Result>, limitMs: number = writeTimeoutMs): Promise<Result> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const timeout = new Promise<never>((_resolve, reject) => {
    timer = setTimeout(() => reject(new WriteTimeoutError()), limitMs);
  });
  try {
    return await Promise.race([call, timeout]);
  } finally {
    clearTimeout(timer);
  }
}

export type WriteFailureClass = "definite" | "ambiguous";

/** "definite" when the server refused the write, so that nothing was applied. */
export function classifyWriteFailure(failure: unknown): WriteFailureClass {
  const { kind } = readFailure(failure);
  return kind === "no-answer" || kind === "server" ? "ambiguous" : "definite";
}

function freezeDeep<Value>(value: Value): Value {
  if (typeof value !== "object" || value === null || Object.isFrozen(value)) return value;
  Object.freeze(value);
  for (const inner of Object.values(value)) freezeDeep(inner);
  return value;
}
