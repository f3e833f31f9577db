import { NoAnswerError } from "./no-answer";

/** How long anybody waits for an answer that the phone's own copy can stand in for; without a copy, before hearing that it takes long. */
export const PATIENCE_MS = 6_000;
/** The same over a connection that is known to be silent. */
export const SHORT_PATIENCE_MS = 1_000;
/** How long staff wait for a save that can also wait on the phone. */
export const SAVE_PATIENCE_MS = 10_000;
/** The same over a connection that is known to be silent. */
export const SILENT_SAVE_PATIENCE_MS = 3_000;

/** Between two answers that others are told of: the second one waits so long, each further one twice as long. */
const FIRST_PAUSE_MS = 1_000;
const LONGEST_PAUSE_MS = 60_000;

let silent = false;
/** The last request got no answer, or another one than the server's. */
let unanswered = false;
const listeners = new Set<() => void>();
let toldAt = Number.NEGATIVE_INFINITY;
let pauseMs = 0;
let owed: ReturnType<typeof setTimeout> | undefined;

/** True over a network that is there but leads nowhere: nothing has been answered since somebody waited in vain. */
export function isConnectionSilent(): boolean {
  return silent;
}

/** Any answer of the server, a late one too, shows that the connection lives. */
export function noteAnswer(): void {
  if (!silent && !unanswered) return;
  const waitMs = silent ? 0 : toldAt + pauseMs - performance.now();
  silent = false;
  unanswered = false;
  if (waitMs <= 0) {
    pauseMs = FIRST_PAUSE_MS;
    tellAnswered();
  } else if (!owed) {
    // Whoever hears it asks again. What never gets an answer beside others that do would else be sent without end.
    pauseMs = Math.min(2 * pauseMs, LONGEST_PAUSE_MS);
    owed = setTimeout(tellAnswered, waitMs);
  }
}

/** Also for an answer that has taken the place of a fault of the server's. */
export function tellAnswered(): void {
  clearTimeout(owed);
  owed = undefined;
  toldAt = performance.now();
  for (const listener of [...listeners]) listener();
}

export function noteNoAnswer(): void {
  unanswered = true;
}

/** Hears when the server answers again after it had not; less and less often while that goes on. */
export function subscribeAnswered(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

/**
 * Gives up the waiting, not the request, and only where something can stand in for the answer: over a slow network everybody
 * else would never get one. A late answer reaches whoever asks again meanwhile, see `askOnce`.
 */
export async function answeredSoon<Answer>(request: Promise<Answer>, hasStandIn: () => Promise<boolean>): Promise<Answer> {
  return waitFor(request, silent ? SHORT_PATIENCE_MS : PATIENCE_MS, hasStandIn);
}

/** The answer, or what this phone's copy says while none comes; the copy gives null where it says nothing. */
export async function answerOrCopy<Answer>(request: Promise<Answer>, readCopy: () => Promise<Answer | null>): Promise<Answer> {
  let read: Promise<Answer | null> | undefined;
  const copy = () => (read ??= readCopy());
  try {
    return await answeredSoon(request, async () => (await copy()) !== null);
  } catch (failure) {
    const standIn = failure instanceof NoAnswerError ? await copy().catch(() => null) : null;
    if (standIn === null) throw failure;
    return standIn;
  }
}

/** The same for a save whose key lets the phone send it again later. */
export async function savedSoon<Answer>(request: Promise<Answer>): Promise<Answer> {
  return waitFor(request, silent ? SILENT_SAVE_PATIENCE_MS : SAVE_PATIENCE_MS, async () => true);
}

async function waitFor<Answer>(request: Promise<Answer>, patienceMs: number, mayGiveUp: () => Promise<boolean>): Promise<Answer> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let isAnswered = false;
  const tooLate = new Promise<never>((_answer, reject) => {
    const giveUp = async () => {
      if (!(await mayGiveUp().catch(() => false)) || isAnswered) return;
      silent = true;
      reject(new NoAnswerError("The answer takes too long"));
    };
    timer = setTimeout(() => void giveUp(), patienceMs);
  });
  return Promise.race([request, tooLate]).finally(() => {
    isAnswered = true;
    clearTimeout(timer);
  });
}
