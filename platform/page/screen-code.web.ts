import { useEffect, useState, useSyncExternalStore } from "react";

type LoadScript = ((path: unknown) => Promise<void>) & { isReady?: (paths: readonly string[]) => boolean };

const RETRY_MS = 2000;

let waiting = 0;
let kept = false;
const listeners = new Set<() => void>();

/**
 * A browser fetches the code of a screen when it is first opened. While that fails it waits for the network and asks again: the
 * router would keep the failure, and leave the page empty, for good.
 */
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
      } catch {
        await untilWorthATry();
      }
    }
  };
  runtime[name] = Object.assign(patientLoad, { isReady: load.isReady });
}

/** Whether the screen of a path, which `load` brings, cannot open before the network is back. Others may wait behind it. */
export function useWaitingScreen(path: string, load: (path: string) => Promise<void>): boolean {
  const isAnyWaiting = useSyncExternalStore(subscribe, () => waiting > 0);
  const [openPath, setOpenPath] = useState<string | null>(null);
  useEffect(() => {
    let isInFront = true;
    void load(path).then(() => isInFront && setOpenPath(path));
    return () => {
      isInFront = false;
    };
  }, [path, load]);
  return isAnyWaiting && openPath !== path;
}

/** Whether the code of a screen comes only when the screen is opened. */
export const fetchesScreens: boolean = true;

/** The path that the application was opened with. */
export const openedPath: string = location.pathname;

async function untilWorthATry(): Promise<void> {
  changeWaiting(1);
  await new Promise((resolve) => {
    // A browser with a network may still not reach the server, and never hears when it does.
    if (navigator.onLine) setTimeout(resolve, RETRY_MS);
    else addEventListener("online", resolve, { once: true });
  });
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
