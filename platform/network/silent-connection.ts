import { NoAnswerError } from "./no-answer";

/** How long anybody waits for an answer that the phone's own copy can stand in for; without a copy, before hearing that it takes long. */
export const PATIENCE_MS = 6_000;
/** The same over a connection that is known to be silent. */
export const SHORT_PATIENCE_MS = 1_000;
/** How long staff wait for a save that can also wait on the phone. */
export const SAVE_PATIENCE_MS = 10_000;
/** The same over a connection that is known to be silent. */
export const SILENT_SAVE_PATIENCE_MS = 3_000;

/** Between two words to the listeners; twice as long each time while the request that fails is not the one that is answered. */
const FIRST_PAUSE_MS = 1_000;
const LONGEST_PAUSE_MS = 60_000;

let silent = false;
/** The addresses that gave no answer, or another one than the server's, since the listeners were told last. */
const unanswered = new Set<string>();
const listeners = new Set<() => void>();
let toldAt = Number.NEGATIVE_INFINITY;
let pauseMs = FIRST_PAUSE_MS;
let owed: ReturnType<typeof setTimeout> | undefined;

/** True over a network that is there but leads nowhere: nothing has been answered since somebody waited in vain. */
export function isConnectionSilent(): boolean {
  return silent;
}

/** True as well where requests fail at once, as over a router without a line, until something is answered again. */
export function isServerInDoubt(): boolean {
  return silent || unanswered.size > 0;
}

/** Any answer of the server, a late one too, shows that the connection lives. */
export function noteAnswer(address: string): void {
  const isBack = silent || unanswered.has(address);
  silent = false;
  if (!isBack && (unanswered.size === 0 || owed)) return;
  const sinceToldMs = performance.now() - toldAt;
  const waitMs = (isBack ? FIRST_PAUSE_MS : pauseMs) - sinceToldMs;
  // The answer may belong to another request than the one that failed, and the network may cut that one each time. Whoever is told sends
  // it again, and it would go out without end: so they are told later each time, until they have heard nothing for a minute.
  if (!isBack) pauseMs = sinceToldMs > LONGEST_PAUSE_MS ? FIRST_PAUSE_MS : Math.min(2 * pauseMs, LONGEST_PAUSE_MS);
  clearTimeout(owed);
  if (waitMs > 0) owed = setTimeout(tellAnswered, waitMs);
  else tellAnswered();
}

/** Also for an answer that has taken the place of a fault of the server's. */
export function tellAnswered(): void {
  clearTimeout(owed);
  owed = undefined;
  unanswered.clear();
  toldAt = performance.now();
  for (const listener of [...listeners]) listener();
}

export function noteNoAnswer(address: string): void {
  unanswered.add(address);
}

/** Hears when the server answers again after it had not; less and less often while some requests are answered and others are not. */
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
