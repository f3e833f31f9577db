import { useEffect, useState, useSyncExternalStore } from "react";
import { askForBuild, runningBuild } from "./new-build";

type LoadScript = ((path: unknown) => Promise<void>) & { isReady?: (paths: readonly string[]) => boolean };

const RETRY_MS = 2000;
/** The code of a screen that was open before is here sooner. */
const LATE_MS = 100;

let waiting = 0;
let isReplaced = false;
let gone = Promise.withResolvers<void>();
let kept = false;
const listeners = new Set<() => void>();

/**
 * A browser fetches the code of a screen when it is first opened. While that fails it waits for the network and asks again: the
 * router would keep the failure, and leave the page empty, for good. What went with an old build is not asked for again.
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

/** Why the screen of a path, which `load` brings, does not open yet; null for one that is here. Others may wait behind it. */
export function useWaitingScreen(path: string, load: (path: string) => Promise<boolean>): "network" | "new build" | null {
  const isAnyWaiting = useSyncExternalStore(subscribe, () => waiting > 0);
  const [latePath, setLatePath] = useState<string | null>(null);
  useEffect(() => {
    const timer = setTimeout(setLatePath, LATE_MS, path);
    void load(path).then((isHere) => {
      if (!isHere) return;
      clearTimeout(timer);
      setLatePath((late) => (late === path ? null : late));
    });
    return () => clearTimeout(timer);
  }, [path, load]);
  if (!isAnyWaiting || latePath !== path) return null;
  return isReplaced ? "new build" : "network";
}

/** Whether the code of a screen comes only when the screen is opened. */
export const fetchesScreens: boolean = true;

/** Ends when code that was asked for is gone, since a new build has replaced this one on the server. */
export function whenGone(): Promise<void> {
  return gone.promise;
}

/** Loads the whole application again, at a path or where it stands. Without the server the browser may have nothing to show in its place. */
export async function loadAnew(path: string = location.href): Promise<void> {
  if (await askForBuild()) location.replace(path);
}

/** The path that the application was opened with. */
export const openedPath: string = location.pathname;

async function untilWorthATry(): Promise<void> {
  const served = navigator.onLine ? await askForBuild() : null;
  isReplaced ||= served !== null && served !== runningBuild();
  changeWaiting(1);
  if (isReplaced) {
    gone.resolve();
    gone = Promise.withResolvers();
  }
  await new Promise((resolve) => {
    if (isReplaced) return;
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
