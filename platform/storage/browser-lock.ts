/** Takes a lock that all tabs know by its name; gives the function that lets go of it. */
export function takeLock(name: string, options: LockOptions): Promise<() => Promise<void>> {
  return new Promise((taken, failed) => {
    const hold = navigator.locks.request(name, options, () => {
      return new Promise<void>((release) =>
        taken(async () => {
          release();
          await hold;
        }),
      );
    });
    hold.catch(failed);
  });
}

/** The same, but whoever has waited long enough goes on without it: the tab that holds it may hang, or have a server that does not answer. */
export function takeLockSoon(name: string, patienceMs: number): Promise<() => Promise<void>> {
  return takeLock(name, { signal: AbortSignal.timeout(patienceMs) }).catch(() => async () => undefined);
}
