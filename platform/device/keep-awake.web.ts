const tags = new Set<string>();

let lock: Promise<WakeLockSentinel> | undefined;

/** Keeps the screen on until the same tag is released. */
export async function keepAwake(tag: string): Promise<void> {
  tags.add(tag);
  document.addEventListener("visibilitychange", lockAgain);
  lock ??= navigator.wakeLock.request("screen");
  await lock;
}

export async function releaseAwake(tag: string): Promise<void> {
  tags.delete(tag);
  if (tags.size > 0) return;
  document.removeEventListener("visibilitychange", lockAgain);
  const held = lock;
  lock = undefined;
  await (await held)?.release();
}

/** The browser lets go of the screen whenever the page is hidden. */
function lockAgain(): void {
  if (document.visibilityState !== "visible") return;
  lock = navigator.wakeLock.request("screen");
  lock.catch(() => undefined);
}
