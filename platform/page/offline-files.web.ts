import { buildOf, runningBuild } from "./new-build";

const STORE = "tovrek-files ";
const BUILD_PARTS = /^\/(_expo|assets)\//;

let isKeeping = false;

const loadedByWorkers: string[] = [];

/** The page's own list of what it has loaded leaves out what a worker loads. */
export function noteFileOfWorker(path: string): void {
  loadedByWorkers.push(path);
}

/**
 * Keeps the application's files in the browser, those loaded so far and those to come, so that it also opens without a network.
 * Each build has a store of its own; the former one goes only when the new one can open the application.
 */
export function keepFilesOffline(): void {
  if (isKeeping || !("serviceWorker" in navigator)) return;
  isKeeping = true;
  // Where the browser refuses (no room, a private window), the application needs the network to open, as before.
  void keepBuild().catch(() => undefined);
}

async function keepBuild(): Promise<void> {
  const build = runningBuild();
  const page = await fetch("/");
  // A newer build may have come since this page was opened. It keeps itself once it runs.
  if (!build || buildOf(await page.clone().text()) !== build) return;

  const files = await caches.open(STORE + build);
  await keep(files, [...buildParts(performance.getEntriesByType("resource")), ...loadedByWorkers]);
  await files.put("/", page);
  await navigator.serviceWorker.register("/offline-files.js");
  for (const name of await caches.keys()) if (name.startsWith(STORE) && name !== STORE + build) await caches.delete(name);

  const later = new PerformanceObserver((list) => {
    // Among what the page fetches by itself are the files that are just being kept, also in vain: each would be fetched again at once.
    const loaded = list.getEntries().filter((entry) => (entry as PerformanceResourceTiming).initiatorType !== "fetch");
    void keep(files, buildParts(loaded)).catch(() => undefined);
  });
  later.observe({ type: "resource", buffered: true });
}

function buildParts(loaded: PerformanceEntryList): string[] {
  const addresses = loaded.map(({ name }) => new URL(name));
  return addresses.filter(({ origin, pathname }) => origin === location.origin && BUILD_PARTS.test(pathname)).map(({ pathname }) => pathname);
}

async function keep(files: Cache, paths: readonly string[]): Promise<void> {
  const missing: string[] = [];
  for (const path of new Set(paths)) if (!(await files.match(path))) missing.push(path);
  await files.addAll(missing);
}
