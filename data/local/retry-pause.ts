import { type Scope, scopeKeyOf } from "./scope-store";
import { BACKOFF_BASE_MS } from "./sync-policy";

/**
 * A pull run's wait for its next attempt. It grows to five minutes, so whoever asks for a pull meanwhile ends it. Screens
 * hear of the long ones: a run that only waits is not syncing.
 */
type Pause = { isLong: boolean; mayEndEarly: boolean; end: () => void };

type PauseListener = (isPaused: boolean) => void;

const LONG_PAUSE_MS = 10_000;

const pauses = new Map<string, Pause>();
const listeners = new Map<string, Set<PauseListener>>();

/** The scopes that somebody asked for while an attempt was under way. */
const asked = new Set<string>();

/** A server that asked for patience gets it whole. */
export async function pauseRun(scope: Scope, waitMs: number, { mayEndEarly }: { mayEndEarly: boolean }): Promise<void> {
  const key = scopeKeyOf(scope);
  // The failed attempt may have begun before the network was back, the ask came after it.
  const ms = mayEndEarly && asked.has(key) ? BACKOFF_BASE_MS : waitMs;
  const isLong = ms >= LONG_PAUSE_MS;
  if (isLong) tell(key, true);
  await new Promise<void>((resolve) => {
    const timer = setTimeout(resolve, ms);
    const end = () => {
      clearTimeout(timer);
      resolve();
    };
    pauses.set(key, { isLong, mayEndEarly, end });
  });
  pauses.delete(key);
  if (isLong) tell(key, false);
}

/** Only who asks after the beginning of an attempt can know more than it. */
export function beginAttempt(scope: Scope): void {
  asked.delete(scopeKeyOf(scope));
}

/** Lets a run make its next attempt soon; starts none. */
export function askForAttempt(scope: Scope): void {
  const key = scopeKeyOf(scope);
  const pause = pauses.get(key);
  if (!pause) asked.add(key);
  else if (pause.mayEndEarly) pause.end();
  else if (pause.isLong) tell(key, true);
}

/** For a run that has nothing left to wait for. */
export function endPause(scope: Scope): void {
  pauses.get(scopeKeyOf(scope))?.end();
}

/** Gives the function that removes the listener. */
export function addPauseListener(scope: Scope, listener: PauseListener): () => void {
  const key = scopeKeyOf(scope);
  const ofScope = listeners.get(key) ?? new Set();
  listeners.set(key, ofScope.add(listener));
  return () => void ofScope.delete(listener);
}

/** Completes with the work, or as soon as the run that it waits for begins a long wait itself, or is in one that nobody may end. Never fails. */
export function untilPaused(scope: Scope, work: Promise<unknown>): Promise<void> {
  return new Promise((resolve) => {
    const end = () => {
      stopListening();
      resolve();
    };
    const stopListening = addPauseListener(scope, (isPaused) => {
      if (isPaused) end();
    });
    work.then(end, end);
  });
}

function tell(key: string, isPaused: boolean): void {
  for (const listener of [...(listeners.get(key) ?? [])]) listener(isPaused);
}
