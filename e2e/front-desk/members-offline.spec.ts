/*
 * Replaces the served build under a running browser and follows which one the page runs and which
 * one its caches keep. `deploy` gives the address of the new entry script; `runningEntry` finds
 * the one in the page, `keptEntry` those in the stored start pages, and the tests compare them.
 * The folder belongs to a worker and not to a test, so a build put there stays for the tests that
 * follow. Each test therefore compares with addresses it has read or deployed itself.
 */
import { cpSync, mkdtempSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Page } from "@playwright/test";
import { choose } from "../controls";
import { expect, test as journey, WEB_BUILD } from "../journey";
import { openTab } from "../open-tab";
import { openSyncedDesk, waitForSync } from "./desk";

/** These journeys deploy builds, so they have a copy of the build for themselves. */
const test = journey.extend<object, { webRoot: string }>({
  webRoot: [
    // biome-ignore lint/correctness/noEmptyPattern: the runner reads the fixture's needs from this pattern.
    async ({}, use) => {
      // One copy serves all tests of a worker and is deleted after the last of them; the build in
      // WEB_BUILD stays as it is.
      const folder = mkdtempSync(join(tmpdir(), "builds-"));
      cpSync(WEB_BUILD, folder, { recursive: true });
      await use(folder);
      rmSync(folder, { recursive: true });
    },
    { scope: "worker" },
  ],
});

const ENTRY = /\/_expo\/static\/js\/web\/index-\w+\.js/;

/** Puts a build in place of the present one whose scripts all have other names, and gives that of its entry. */
function deploy(webRoot: string): string {
  const folder = join(webRoot, "_expo/static/js/web");
  const scripts = readdirSync(folder);
  // Turns round each name part of 32 hex digits before ".js", so "0a…9f" becomes "f9…a0". Doing it
  // twice gives the first names back: a build differs from the one just before it, but the next
  // but one has the old names again.
  const renamed = (text: string) => text.replace(/\b[0-9a-f]{32}(?=\.js\b)/g, (hash) => [...hash].reverse().join(""));
  // The texts are rewritten while the files still have the names listed above, and renamed
  // afterwards; the other way round these paths would lead nowhere. The scripts are rewritten too,
  // since they may name one another.
  for (const path of [join(webRoot, "index.html"), ...scripts.map((script) => join(folder, script))]) writeFileSync(path, renamed(readFileSync(path, "utf8")));
  for (const script of scripts) renameSync(join(folder, script), join(folder, renamed(script)));
  return ENTRY.exec(readFileSync(join(webRoot, "index.html"), "utf8"))![0];
}

/** No question to the page itself, which would fail while it loads a new build. */
const runningEntry = (page: Page) => page.locator('script[src*="/index-"]').first();
/**
 * Gives one item for each cache, undefined where it holds no start page. Comparing with a list of
 * one therefore also demands that no older cache is left. The pattern is written out again because
 * this function runs in the browser, where ENTRY does not exist.
 */
const keptEntry = (page: Page) =>
  page.evaluate(async () => {
    const pages = await Promise.all((await caches.keys()).map(async (name) => (await (await caches.open(name)).match("/"))?.text()));
    return pages.map((text) => /\/_expo\/static\/js\/web\/index-\w+\.js/.exec(text ?? "")?.[0]);
  });
/**
 * Gives the ending of each kept address, such as "wasm".
 */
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
  // Before the service worker is ready nothing could answer a page load without a network.
  await page.evaluate(async () => void (await navigator.serviceWorker.ready));
  const first = (await runningEntry(page).getAttribute("src"))!;
  await reloadWithoutNetwork();

  const second = deploy(webRoot);
  // "commit" returns as soon as the answer begins to arrive, so the network goes away while the
  // new build is still loading. The first build must then still be whole.
  await page.goto(members, { waitUntil: "commit" });
  await reloadWithoutNetwork();
  await expect(runningEntry(page)).toHaveAttribute("src", first);

  await page.goto(members);
  await expect.poll(() => keptEntry(page)).toEqual([second]);
  // The browser's own cache would hide for a while that the database's engine is missing.
  expect(await keptKinds(page)).toContain("wasm");
  await reloadWithoutNetwork();
  await expect(runningEntry(page)).toHaveAttribute("src", second);
});

test("after a new build, a screen that was never opened comes with it, unless something entered would be lost", async ({ page, trial, webRoot }) => {
  await openSyncedDesk(page, trial, "owner@tovrek.test");
  const second = deploy(webRoot);
  await openTab(page, "Finance");
  await expect(runningEntry(page)).toHaveAttribute("src", second);

  await openTab(page, "Members");
  await page.getByRole("button", { name: "Add member" }).click();
  await page.getByLabel("Member name (required)").fill("Asha Verma");
  // The form now holds a name, so leaving the tab brings a question instead of the new build. "Not
  // now" must keep both the text and the running scripts.
  const third = deploy(webRoot);
  await page.getByRole("tab", { name: "More" }).click();
  await page.getByRole("button", { name: "Not now" }).click();
  await page.getByRole("tab", { name: "Members" }).click();
  await expect(page.getByLabel("Member name (required)")).toHaveValue("Asha Verma");
  await expect(runningEntry(page)).toHaveAttribute("src", second);

  await page.getByRole("tab", { name: "More" }).click();
  await page.getByRole("button", { name: "Load it now" }).click();
  await expect(page.getByRole("heading", { name: "More", exact: true })).toBeVisible();
  await expect(runningEntry(page)).toHaveAttribute("src", third);

  await openTab(page, "Finance");
  // Choosing another section within a tab has to bring the new build as well.
  const fourth = deploy(webRoot);
  await choose(page, "Finance sections", "Suppliers");
  await expect(runningEntry(page)).toHaveAttribute("src", fourth);

  await openTab(page, "Today");
  await waitForSync(page);
  // A new build and an ended login meet here: without its cookies the page must still reach the
  // sign-in.
  deploy(webRoot);
  await page.context().clearCookies();
  await page.getByRole("button", { name: "Sync now" }).click();
  await expect(page.getByRole("button", { name: "Send code" })).toBeVisible();
});
