import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { type BrowserContext, chromium, type Page } from "@playwright/test";
import { type RunningServer, startServer } from "@/server/start-server";
import { openSession } from "../../e2e/sign-in";
import { findBrowser } from "../../scripts/find-browser";
import { ensureWebBuild } from "../../scripts/web-build";
import { buildEmptyApplication } from "../empty-application";
import type { BenchRow, Sample } from "../row";
import { serveFolder } from "../serve-folder";

/** A phone's processor against this machine's. */
const SLOWDOWN = 4;
const PATIENCE_MS = 600_000;
const GYM = "Harbour Strength Club";
const FIRST_NUMBER = "00001 ·";

let server: RunningServer;
let empty: Awaited<ReturnType<typeof serveFolder>>;
let profile: string;
let phone: BrowserContext;
let membersPage: string;

/** The desk restarts the application while the network is gone: how long until somebody can be found. */
export const row: BenchRow = {
  name: "first-member-row",
  compares: "the first member row from a copy of 10,000 after a reload without a network, against an empty application",
  unit: "ms",
  limit: 2,
  prepare: async () => {
    server = await startServer({ port: 0, dataFile: ":memory:", controls: true, members: 10_000, webRoot: ensureWebBuild(), announce: () => {} });
    empty = await serveFolder(buildEmptyApplication("web"));
    // An ordinary new context is a private window, which stores more slowly.
    profile = mkdtempSync(join(tmpdir(), "bench-phone-"));
    phone = await chromium.launchPersistentContext(profile, { executablePath: await findBrowser(), viewport: { width: 360, height: 640 } });
    const gyms: { id: string; name: string }[] = await (await phone.request.get(`${server.origin}/trial/records?kind=gyms`)).json();
    membersPage = `${server.origin}/staff/live/members?businessId=${gyms.find(({ name }) => name === GYM)?.id}`;
    await fillPhone();
  },
  ours: async () => {
    await phone.setOffline(true);
    try {
      return await timeReload(membersPage, FIRST_NUMBER);
    } finally {
      await phone.setOffline(false);
    }
  },
  reference: () => timeReload(empty.origin, "Empty"),
  finish: async () => {
    await phone.close();
    rmSync(profile, { recursive: true, force: true });
    await server.close();
    empty.close();
  },
};

/** Signs in and waits until the whole copy and the application's files are on the phone. */
async function fillPhone(): Promise<void> {
  await openSession(phone.request, server.origin, "reception@tovrek.test");

  const page = await phone.newPage();
  let isComplete = false;
  page.on("response", async (response) => {
    if (response.url().includes("/staffSync/pull")) isComplete ||= (await response.json().catch(() => null))?.json.hasMore === false;
  });
  await page.goto(membersPage);
  const syncNow = page.getByRole("button", { name: "Sync now" }).and(page.locator(":enabled"));
  // One cycle ends after a limited number of pages.
  while (!isComplete) await syncNow.click({ timeout: PATIENCE_MS });
  await syncNow.waitFor({ timeout: PATIENCE_MS });
  await page.evaluate(async () => void (await navigator.serviceWorker.ready));
  await page.close();
}

/** Until the frame in which the page holds the text. */
async function timeReload(address: string, text: string): Promise<Sample> {
  const page = await phone.newPage();
  try {
    await page.goto(address);
    await waitForText(page, text);
    await (await phone.newCDPSession(page)).send("Emulation.setCPUThrottlingRate", { rate: SLOWDOWN });
    await page.reload({ waitUntil: "commit" });
    return { value: await waitForText(page, text) };
  } finally {
    await page.close();
  }
}

async function waitForText(page: Page, text: string): Promise<number> {
  const shown = await page.waitForFunction((wanted) => document.body?.textContent?.includes(wanted) && performance.now(), text, {
    polling: "raf",
    timeout: PATIENCE_MS,
  });
  return Number(await shown.jsonValue());
}
