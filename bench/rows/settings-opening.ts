/*
 * Measures how long Settings takes to open when the server delays each request by a second, next
 * to fetching the same reads all at once. Preparation opens Settings twice: first without the
 * delay to load its code, then with it to note the address and headers of each API request. The
 * reference replays those notes from inside the page. Opening always ends by going back, so the
 * next opening finds the link again.
 */
import { type Browser, chromium, type Page, type Request } from "@playwright/test";
import { type RunningServer, startServer } from "@/server/start-server";
import { openSession } from "../../e2e/sign-in";
import { findBrowser } from "../../scripts/find-browser";
import { ensureWebBuild } from "../../scripts/web-build";
import type { BenchRow } from "../row";

/** So long that drawing hardly counts, however slow the machine is. */
const DELAY_MS = 1000;
const PATIENCE_MS = 120_000;

/** The headers of each request by its address: what is asked for twice counts once. */
type Reads = Record<string, Record<string, string>>;

let server: RunningServer;
let browser: Browser;
let page: Page;
const reads: Reads = {};

/** Over a slow network each read that waits for another one is felt. */
export const row: BenchRow = {
  name: "settings-opening",
  compares: `Settings from its tap until all panels are drawn, at ${DELAY_MS} ms a request, against its own reads made side by side`,
  unit: "ms",
  limit: 1.2,
  rounds: 5,
  prepare: async () => {
    server = await startServer({ port: 0, dataFile: ":memory:", controls: true, webRoot: ensureWebBuild(), announce: () => {} });
    browser = await chromium.launch({ executablePath: await findBrowser() });
    const phone = await browser.newContext({ viewport: { width: 360, height: 640 } });
    await openSession(phone.request, server.origin, "owner@tovrek.test");
    // The script runner wraps named functions in a helper that the page does not have.
    await phone.addInitScript("globalThis.__name = (named) => named");
    page = await phone.newPage();
    await page.goto(`${server.origin}/staff/live/more`);
    // The first opening also loads the screen's code.
    await openSettings();
    // Set after the first opening, so that loading the code is not slowed as well.
    await phone.request.post(`${server.origin}/trial/faults`, { data: { path: "*", kind: "delay", ms: DELAY_MS, times: 10_000 } });
    await openSettings((request) => {
      if (request.url().includes("/api/")) reads[request.url()] = request.headers();
    });
  },
  ours: async () => ({ value: await openSettings() }),
  reference: async () => ({ value: await page.evaluate(readTogether, reads) }),
  finish: async () => {
    await browser.close();
    await server.close();
  },
};

/**
 * Must start on a screen that shows the Settings link. The note is called for requests from just
 * before the tap until the network is idle.
 */
async function openSettings(note: (request: Request) => void = () => {}): Promise<number> {
  await page.getByRole("link", { name: "Settings" }).waitFor({ timeout: PATIENCE_MS });
  await page.waitForLoadState("networkidle");
  page.on("request", note);
  const time = await page.evaluate(timeOpening);
  // The drawn panels may still have requests under way. Waiting lets them be noted and keeps them
  // out of the next opening.
  await page.waitForLoadState("networkidle");
  page.off("request", note);
  await page.goBack();
  return time;
}

async function timeOpening(): Promise<number> {
  const startedAt = performance.now();
  document.querySelector<HTMLElement>('[role="link"][aria-label="Settings"]')!.click();
  return new Promise((resolve) => {
    const look = () => {
      const shown = document.body.textContent!;
      // Both texts must be there and no loading notice left, since panels may finish in any order.
      const isDrawn = ["Tovrek support", "Recent reminders"].every((last) => shown.includes(last)) && !shown.includes("Loading ");
      // The timeout set inside a frame callback runs after that callback, which gives the browser
      // the chance to draw the frame before the clock is read.
      if (isDrawn) requestAnimationFrame(() => setTimeout(() => resolve(performance.now() - startedAt)));
      else requestAnimationFrame(look);
    };
    look();
  });
}

async function readTogether(reads: Reads): Promise<number> {
  const startedAt = performance.now();
  // All reads start together, so they cost about one delay of 1000 ms. A screen where one read
  // waits for another needs about 2000 ms. Reading the text includes the whole body in the time.
  await Promise.all(Object.entries(reads).map(async ([url, headers]) => (await fetch(url, { headers })).text()));
  return performance.now() - startedAt;
}
