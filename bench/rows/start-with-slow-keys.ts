/*
 * Measures how much later the first screen appears when the browser's key store answers slowly and
 * the API cannot be reached. Preparation signs in, lets the gym's copy fill and then cuts the API
 * off. Each timed start first adds gyms to the stored list from a blank page, then patches
 * IndexedDB for the next navigation and opens the application. A sample is the difference between
 * a start with the delay and one without it.
 */
import { randomUUID } from "node:crypto";
import { join } from "node:path";
import { type Browser, type BrowserContext, chromium } from "@playwright/test";
import { buildSync } from "esbuild";
import type { KeyValueBackend } from "@/platform/storage/key-value-backend";
import { type RunningServer, startServer } from "@/server/start-server";
import { openSession } from "../../e2e/sign-in";
import { findBrowser } from "../../scripts/find-browser";
import { PROJECT_ROOT } from "../../scripts/project-root";
import { ensureWebBuild } from "../../scripts/web-build";
import type { BenchRow } from "../row";

const PATIENCE_MS = 120_000;
/** So long that it hardly matters how fast the two starts themselves were. */
const KEY_STORE_DELAY_MS = 1000;
/**
 * Each timed start puts this many gyms on the list. A start that made one call after another for
 * each of them would add at least 12 seconds.
 */
const STORED_GYMS = 12;
const GYM = "Harbour Strength Club";

let server: RunningServer;
let browser: Browser;
let phone: BrowserContext;

/** A phone's key store may take long for each call. Without the server, the first screen stands on what it holds. */
export const row: BenchRow = {
  name: "start-with-slow-keys",
  compares: `what a key store that takes ${KEY_STORE_DELAY_MS} ms a call adds to the start from the phone's copy, against one call`,
  unit: "ms",
  limit: 3.5,
  rounds: 5,
  prepare: async () => {
    server = await startServer({ port: 0, dataFile: ":memory:", controls: true, webRoot: ensureWebBuild(), announce: () => {} });
    browser = await chromium.launch({ executablePath: await findBrowser() });
    phone = await browser.newContext({ viewport: { width: 360, height: 640 } });
    // The script runner wraps named functions in one that the page does not have.
    await phone.addInitScript("globalThis.__name = (named) => named");
    // Filling needs the API, so it has to come before the route that aborts those requests.
    await fillPhone();
    await phone.route("**/api/**", (request) => request.abort("internetdisconnected"));
    // A blank page at the application's own origin reaches the same IndexedDB without the
    // application running.
    await phone.route("**/empty", (request) => request.fulfill({ contentType: "text/html", body: "" }));
  },
  ours: async () => {
    const usual = await timeStart(0);
    // If the usual start takes 800 ms and the slow one 2800, the value is 2000, or two calls'
    // worth.
    return { value: (await timeStart(KEY_STORE_DELAY_MS)) - usual };
  },
  reference: async () => ({ value: KEY_STORE_DELAY_MS }),
  finish: async () => {
    await browser.close();
    await server.close();
  },
};

/** Signs in and waits until the gym's copy is complete. */
async function fillPhone(): Promise<void> {
  await openSession(phone.request, server.origin, "reception@tovrek.test");
  const page = await phone.newPage();
  await page.goto(`${server.origin}/staff/live`);
  await page.getByText("Last synced just now").waitFor();
  // The text alone is not enough: the button must also be enabled again before the page is closed.
  await page.getByRole("button", { name: "Sync now" }).and(page.locator(":enabled")).waitFor();
  await page.close();
}

async function timeStart(keyStoreDelayMs: number): Promise<number> {
  const page = await phone.newPage();
  try {
    await page.goto(`${server.origin}/empty`);
    await page.addScriptTag({ content: keyStoreScript() });
    await page.evaluate(
      rememberGyms,
      Array.from({ length: STORED_GYMS }, () => ({ accountId: randomUUID(), businessId: randomUUID() })),
    );
    // An init script takes effect from the next navigation on, so storing the gyms above was not
    // slowed.
    await page.addInitScript(delayKeyStore, keyStoreDelayMs);
    await page.goto(server.origin);
    // False keeps the polling going. Once the gym's name is shown, the result is the page's own
    // clock, which counts from the start of this navigation.
    const shown = await page.waitForFunction((gym) => document.body.textContent.includes(gym) && performance.now(), GYM, {
      polling: "raf",
      timeout: PATIENCE_MS,
    });
    return Number(await shown.jsonValue());
  } finally {
    await page.close();
  }
}

type StoredScope = { accountId: string; businessId: string };

/** The application's own key store, for a page without the application. */
function keyStoreScript(): string {
  // The bundle stays in memory, and its exports become the page's global keyStore, where
  // rememberGyms picks them up.
  const [script] = buildSync({
    entryPoints: [join(PROJECT_ROOT, "platform/storage/secure-storage.web.ts")],
    bundle: true,
    write: false,
    format: "iife",
    globalName: "keyStore",
    tsconfig: join(PROJECT_ROOT, "tsconfig.base.json"),
  }).outputFiles;
  return script!.text;
}

/** Adds gyms to the list of those that this phone has a copy of. */
async function rememberGyms(gyms: StoredScope[]): Promise<void> {
  const { secureStorage } = (globalThis as unknown as { keyStore: { secureStorage: KeyValueBackend } }).keyStore;
  const name = "tovrek-staff-known-scopes";
  const known: StoredScope[] = JSON.parse((await secureStorage.getItem(name)) ?? "[]");
  // The new gyms go in front, so the gym with a real copy comes after them.
  await secureStorage.setItem(name, JSON.stringify([...gyms, ...known]));
}

/** Makes each answer of the key store come later. */
function delayKeyStore(delayMs: number): void {
  const get = IDBObjectStore.prototype.get;
  IDBObjectStore.prototype.get = function (this: IDBObjectStore, name: IDBValidKey) {
    const request = get.call(this, name);
    // Reads from other databases and stores get their real request and keep their speed.
    if (this.transaction.db.name !== "tovrek-gym-secrets" || this.name !== "values") return request;
    // This object stands in for the request. It serves callers that assign onsuccess and read
    // result from the object they were given.
    const late = { onsuccess: () => {}, result: undefined as unknown };
    request.onsuccess = () => {
      late.result = request.result;
      // With a delay of 0 the answer still takes this path, so both starts carry the same detour.
      setTimeout(() => late.onsuccess(), delayMs);
    };
    return late as unknown as IDBRequest;
  };
  const begin = IDBDatabase.prototype.transaction;
  IDBDatabase.prototype.transaction = function (this: IDBDatabase, ...input: Parameters<typeof begin>) {
    const transaction = begin.apply(this, input);
    if (this.name !== "tovrek-gym-secrets" || input[0] !== "values" || input[1] !== "readwrite") return transaction;
    // The write itself runs at its usual speed; what comes later is the news that it is complete.
    const set = (listener: () => void) => transaction.addEventListener("complete", () => setTimeout(listener, delayMs));
    // The property on this one transaction hides the built-in oncomplete, so assigning a listener
    // goes through the setter above.
    return Object.defineProperty(transaction, "oncomplete", { set });
  };
}
