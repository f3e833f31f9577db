import { type Scope, scopeKeyOf } from "./scope-store";

/**
 * A pull run's wait for its next attempt. It grows to five minutes, so whoever asks for a pull meanwhile ends it. Screens
 * hear of the long ones: a run that only waits is not syncing.
 */
type PauseListener = (isPaused: boolean) => void;

const LONG_PAUSE_MS = 10_000;

const endings = new Map<string, () => void>();
const listeners = new Map<string, Set<PauseListener>>();

/** A server that asked for patience gets it whole. */
export async function pauseRun(scope: Scope, waitMs: number, { mayEndEarly }: { mayEndEarly: boolean }): Promise<void> {
  const key = scopeKeyOf(scope);
  const tell = (isPaused: boolean) => {
    if (waitMs >= LONG_PAUSE_MS) for (const listener of [...(listeners.get(key) ?? [])]) listener(isPaused);
  };
  tell(true);
  await new Promise<void>((resolve) => {
    const timer = setTimeout(resolve, waitMs);
    if (!mayEndEarly) return;
    endings.set(key, () => {
      clearTimeout(timer);
      resolve();
    });
  });
  endings.delete(key);
  tell(false);
}

/** Lets a run that waits make its next attempt now; starts none. */
export function endPause(scope: Scope): void {
  endings.get(scopeKeyOf(scope))?.();
}

/** Gives the function that removes the listener. */
export function addPauseListener(scope: Scope, listener: PauseListener): () => void {
  const key = scopeKeyOf(scope);
  const ofScope = listeners.get(key) ?? new Set();
  listeners.set(key, ofScope.add(listener));
  return () => void ofScope.delete(listener);
}

/** Completes with the work, or as soon as the run that it waits for begins a long wait itself. Never fails. */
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
