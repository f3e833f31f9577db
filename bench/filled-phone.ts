import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { type BrowserContext, chromium } from "@playwright/test";
import { type RunningServer, startServer } from "@/server/start-server";
import { openSession } from "../e2e/sign-in";
import { findBrowser } from "../scripts/find-browser";
import { ensureWebBuild } from "../scripts/web-build";

export const PATIENCE_MS = 600_000;
const GYM = "Harbour Strength Club";

/** A phone that holds a gym of 10,000 members and the application's files. */
export type FilledPhone = { context: BrowserContext; membersPage: string; close: () => Promise<void> };

export async function fillPhone(): Promise<FilledPhone> {
  const server = await startServer({ port: 0, dataFile: ":memory:", controls: true, members: 10_000, webRoot: ensureWebBuild(), announce: () => {} });
  // An ordinary new context is a private window, which stores more slowly.
  const profile = mkdtempSync(join(tmpdir(), "bench-phone-"));
  const context = await chromium.launchPersistentContext(profile, { executablePath: await findBrowser(), viewport: { width: 360, height: 640 } });
  const membersPage = await pullGym(context, server);
  return {
    context,
    membersPage,
    async close() {
      await context.close();
      rmSync(profile, { recursive: true, force: true });
      await server.close();
    },
  };
}

/** Signs in and waits until the whole copy and the application's files are on the phone. */
async function pullGym(context: BrowserContext, { origin }: RunningServer): Promise<string> {
  await openSession(context.request, origin, "reception@tovrek.test");
  const gyms: { id: string; name: string }[] = await (await context.request.get(`${origin}/trial/records?kind=gyms`)).json();
  const membersPage = `${origin}/staff/live/members?businessId=${gyms.find(({ name }) => name === GYM)?.id}`;

  const page = await context.newPage();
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
  return membersPage;
}
