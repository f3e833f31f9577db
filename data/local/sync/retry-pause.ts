import { type Scope, scopeKeyOf } from "@/data/local/scopes/scope-store";

/**
 * What a pull run does for whoever asks for a pull while it is under way, above all in its wait for the next attempt, which
 * grows to five minutes. Screens hear of the long waits: a run that only waits is not syncing.
 */
type PauseListener = (isPaused: boolean) => void;

const LONG_PAUSE_MS = 10_000;

const askListeners = new Map<string, () => void>();
const listeners = new Map<string, Set<PauseListener>>();

export function askForPull(scope: Scope): void {
  askListeners.get(scopeKeyOf(scope))?.();
}

/** From now on each ask calls this function, and no earlier one. */
export function onPullAsked(scope: Scope, listener: () => void): void {
  askListeners.set(scopeKeyOf(scope), listener);
}

/** An ask ends the wait if it may. */
export async function pauseRun(scope: Scope, waitMs: number, mayEnd: () => boolean): Promise<void> {
  const key = scopeKeyOf(scope);
  const tell = (isPaused: boolean) => {
    if (waitMs >= LONG_PAUSE_MS) tellPause(scope, isPaused);
  };
  tell(true);
  await new Promise<void>((resolve) => {
    const timer = setTimeout(resolve, waitMs);
    onPullAsked(scope, () => {
      if (!mayEnd()) return tell(true);
      clearTimeout(timer);
      resolve();
    });
  });
  askListeners.delete(key);
  tell(false);
}

const WAIT_SEEN_MS = 1000;

/** For a run that waits for another tab's: call the function that it gives when the wait is over. */
export function noteWait(scope: Scope): () => void {
  let isTold = false;
  const timer = setTimeout(() => {
    isTold = true;
    tellPause(scope, true);
  }, WAIT_SEEN_MS);
  return () => {
    clearTimeout(timer);
    if (isTold) tellPause(scope, false);
  };
}

function tellPause(scope: Scope, isPaused: boolean): void {
  for (const listener of [...(listeners.get(scopeKeyOf(scope)) ?? [])]) listener(isPaused);
}

/** Gives the function that removes the listener. */
export function addPauseListener(scope: Scope, listener: PauseListener): () => void {
  const key = scopeKeyOf(scope);
  const ofScope = listeners.get(key) ?? new Set();
  listeners.set(key, ofScope.add(listener));
  return () => void ofScope.delete(listener);
}

/** Completes with the work, or as soon as the run that it waits for begins a long wait itself or goes on with one. Never fails. */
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
