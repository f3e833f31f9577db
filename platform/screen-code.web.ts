import { useSyncExternalStore } from "react";

type LoadScript = ((path: unknown) => Promise<void>) & { isReady?: (paths: readonly string[]) => boolean };

let waiting = 0;
let kept = false;
const listeners = new Set<() => void>();

/** A browser fetches the code of a screen when it is first opened. Without a network that waits: a failure would end the whole page. */
export function keepScreensLoadable(): void {
  if (kept) return;
  kept = true;
  const runtime = globalThis as unknown as Record<string, LoadScript | string | undefined>;
  const name = `${runtime.__METRO_GLOBAL_PREFIX__ ?? ""}__loadBundleAsync`;
  const load = runtime[name] as LoadScript;
  const patientLoad = async (path: unknown) => {
    for (;;) {
      try {
        return await load(path);
      } catch (error) {
        if (navigator.onLine) throw error;
        await untilOnline();
      }
    }
  };
  runtime[name] = Object.assign(patientLoad, { isReady: load.isReady });
}

/** Whether a screen cannot open before the network is back. */
export function useWaitingScreen(): boolean {
  return useSyncExternalStore(subscribe, () => waiting > 0);
}

/** Loads code that must be there when the network goes. */
export function loadBeforeOffline(load: () => void): void {
  load();
}

async function untilOnline(): Promise<void> {
  changeWaiting(1);
  await new Promise((resolve) => addEventListener("online", resolve, { once: true }));
  changeWaiting(-1);
}

function changeWaiting(by: number): void {
  waiting += by;
  for (const listener of listeners) listener();
}

function subscribe(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}
