import { cpSync, mkdtempSync, readFileSync, renameSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Page } from "@playwright/test";
import { expect, test as journey, WEB_BUILD } from "../journey";
import { openSyncedDesk } from "./desk";

/** These journeys deploy builds, so they have a copy of the build for themselves. */
const test = journey.extend<object, { webRoot: string }>({
  webRoot: [
    // biome-ignore lint/correctness/noEmptyPattern: the runner reads the fixture's needs from this pattern.
    async ({}, use) => {
      const folder = mkdtempSync(join(tmpdir(), "builds-"));
      cpSync(WEB_BUILD, folder, { recursive: true });
      await use(folder);
      rmSync(folder, { recursive: true });
    },
    { scope: "worker" },
  ],
});

const ENTRY = /\/_expo\/static\/js\/web\/index-\w+\.js/;

/** Puts a build in place of the present one whose entry has another name, and gives that name. */
function deploy(webRoot: string, name: string): string {
  const page = readFileSync(join(webRoot, "index.html"), "utf8");
  const entry = `/_expo/static/js/web/index-${name}.js`;
  renameSync(join(webRoot, ENTRY.exec(page)![0]), join(webRoot, entry));
  writeFileSync(join(webRoot, "index.html"), page.replace(ENTRY, entry));
  return entry;
}

const runningEntry = (page: Page) => page.evaluate(() => document.querySelector('script[src*="/index-"]')?.getAttribute("src"));
const keptEntry = (page: Page) =>
  page.evaluate(async () => {
    const pages = await Promise.all((await caches.keys()).map(async (name) => (await (await caches.open(name)).match("/"))?.text()));
    return pages.map((text) => /\/_expo\/static\/js\/web\/index-\w+\.js/.exec(text ?? "")?.[0]);
  });
const keptKinds = (page: Page) =>
  page.evaluate(async () => {
    const stores = await Promise.all((await caches.keys()).map(async (name) => (await caches.open(name)).keys()));
    return stores.flat().map(({ url }) => url.split(".").pop());
  });

test("the members are there after a reload without a network, also while a new build has come only in part", async ({ page, trial, context, webRoot }) => {
  const { gymId } = await openSyncedDesk(page, trial);
  const members = `/staff/live/members?businessId=${gymId}`;
  const reloadWithoutNetwork = async () => {
    await context.setOffline(true);
    await page.goto(members);
    await expect(page.getByText("Members · 100 shown · saved on this phone · offline")).toBeVisible();
    await context.setOffline(false);
  };
  await page.evaluate(async () => void (await navigator.serviceWorker.ready));
  const first = await runningEntry(page);
  await reloadWithoutNetwork();

  const second = deploy(webRoot, "second");
  await page.goto(members, { waitUntil: "commit" });
  await reloadWithoutNetwork();
  expect(await runningEntry(page)).toBe(first);

  await page.goto(members);
  await expect.poll(() => keptEntry(page)).toEqual([second]);
  // The browser's own cache would hide for a while that the database's engine is missing.
  expect(await keptKinds(page)).toContain("wasm");
  await reloadWithoutNetwork();
  expect(await runningEntry(page)).toBe(second);
});
