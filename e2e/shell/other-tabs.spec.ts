/*
 * Opens several tabs in one browser context, where they share cookies and stored gym copies, and
 * checks that they neither spoil each other's copy nor undo each other's sign-in or sign-out. Most
 * tests depend on two things happening at once: a fault delays or swallows a call, and the test
 * acts in another tab meanwhile. Waits for a request are therefore set up before the action that
 * causes it, and faults before the call they are meant for.
 */
import type { Page } from "@playwright/test";
import { gymFiles, rememberedNames } from "../gym-files";
import { expect, type Trial, test } from "../journey";
import { signIn } from "../sign-in";
import { askForCode, codeFor, enterCode, signInByHand } from "../start/sign-in-by-hand";

const syncNow = (page: Page) => page.getByRole("button", { name: "Sync now" });

async function openSynced(page: Page, path: string): Promise<void> {
  await page.goto(path);
  await seeSynced(page);
}

/**
 * The text alone could stem from an earlier sync; the enabled button shows that none is running
 * now.
 */
async function seeSynced(page: Page): Promise<void> {
  await expect(page.getByText("Last synced just now", { exact: true })).toBeVisible();
  await expect(syncNow(page)).toBeEnabled();
}

/**
 * Counts from this call on, so it has to come before the tabs are opened. A tab that starts anew
 * by itself then shows up as a load beyond the test's own gotos.
 */
function countLoads(tabs: Page[]): () => number {
  let loads = 0;
  for (const tab of tabs) tab.on("load", () => (loads += 1));
  return () => loads;
}

const gymsOf = async (trial: Trial) => (await trial.get<{ id: string }[]>("records?kind=gyms")).map(({ id }) => id);

test("tabs that open a gym at the same moment share its one copy, which one of them fills", async ({ page, trial, context }) => {
  await signIn(page, trial, "reception@tovrek.test");
  const tabs = [page, await context.newPage(), await context.newPage()];
  const loads = countLoads(tabs);
  // Slow pulls keep the first tab busy long enough for the others to arrive while the copy is
  // still being filled.
  await trial.post("faults", { path: "staffSync.pull", kind: "delay", ms: 1000, times: 3 });
  let fillings = 0;
  context.on("request", (request) => {
    // A pull without a cursor starts from the beginning, and so counts as a filling; those with a
    // cursor merely carry on. The listener sits on the context and hears all three tabs.
    if (request.url().includes("/staffSync/pull") && !request.url().includes("cursor")) fillings += 1;
  });
  // Three gotos make three loads, and one of the tabs fills the copy, hence the expected [3, 1].
  await Promise.all(tabs.map((tab) => tab.goto("/staff/live")));
  for (const tab of tabs) await seeSynced(tab);
  // A tab starts anew when another one deletes its copy.
  expect([loads(), fillings]).toEqual([3, 1]);
});

test("a tab that waits for another one's pull is not syncing: its button is free", async ({ page, trial, context }) => {
  await signIn(page, trial, "reception@tovrek.test");
  const other = await context.newPage();
  for (const tab of [page, other]) await openSynced(tab, "/staff/live");
  // Long enough to keep the first tab's pull open until the test ends.
  await trial.post("faults", { path: "staffSync.pull", kind: "delay", ms: 30_000 });
  const pulling = page.waitForRequest(/staffSync\/pull/);
  await syncNow(page).click();
  // The second tab may press only once the first one's pull is under way, or it could be the one
  // that pulls.
  await pulling;
  await syncNow(other).click();
  await expect(syncNow(other)).toBeEnabled();
  // Still syncing here, which proves that the other button was free during the pull and not after
  // it.
  await expect(page.getByRole("button", { name: "Syncing", exact: true })).toBeVisible();
});

test("two tabs in two gyms leave each other's copy alone", async ({ page, trial, context }) => {
  await signIn(page, trial, "both@tovrek.test");
  const tabs = [page, await context.newPage()] as const;
  const loads = countLoads([...tabs]);
  const [first, second] = await gymsOf(trial);
  await openSynced(tabs[0], `/staff/live/members?businessId=${first}`);
  await openSynced(tabs[1], `/staff/live/members?businessId=${second}`);
  for (const tab of tabs) {
    await syncNow(tab).click();
    await expect(syncNow(tab)).toBeEnabled();
  }
  // Two loads are the two gotos, so neither tab was restarted, and there is one file for each gym.
  expect([loads(), await gymFiles(page)]).toEqual([2, [expect.any(String), expect.any(String)]]);

  await tabs[1].close();
  // The browser may hold the closed tab's files for a while yet.
  await expect(async () => {
    // The sync is part of what toPass repeats, so every try gives the page a new chance to remove
    // the copy that no tab uses any more.
    await syncNow(page).click();
    await expect(syncNow(page)).toBeEnabled();
    expect(await gymFiles(page)).toHaveLength(1);
  }).toPass();
});

test("a sign-out ends the other tabs' work too, and no gym comes back through them", async ({ page, trial, context }) => {
  await signIn(page, trial, "reception@tovrek.test");
  // One tab has the gym open already, the other is caught in the middle of opening it.
  const [open, opening] = [await context.newPage(), await context.newPage()];
  await openSynced(open, "/staff/live");
  await page.goto("/staff/login");
  await expect(page.getByText("reception@tovrek.test")).toBeVisible();
  // This one is just about to open the gym, under a cookie that the server goes on accepting.
  await trial.post("faults", { path: "me", kind: "delay", ms: 1000, times: 1 });
  await trial.post("faults", { path: "auth/sign-out", kind: "no-answer", times: 1 });
  // Once this request is out, its answer is held back for a second, and the sign-out below falls
  // into that second.
  const asked = opening.waitForRequest(/rpc\/me/);
  await opening.goto("/staff/live");
  await asked;

  await page.getByRole("button", { name: "Sign out", exact: true }).click();
  for (const tab of [open, opening]) {
    await tab.getByRole("button", { name: "Go to staff sign-in" }).click();
    await expect(tab.getByRole("button", { name: "Send code" })).toBeVisible();
  }
  // Outlasts the held answer. Checked earlier, the storage could be empty only because the late
  // tab had not yet written to it.
  await page.waitForTimeout(1000);
  expect([await gymFiles(page), await rememberedNames(page)]).toEqual([[], []]);
});

test("a sign-in under another account takes the gym out of the other tabs before it counts", async ({ page, trial, context }) => {
  await signIn(page, trial, "reception@tovrek.test");
  await openSynced(page, "/staff/live");
  // Drops the session without a sign-out, so the first tab still has its gym open and its copy
  // stays.
  await context.clearCookies();
  // Holds back the answers about the new session, which leaves a gap in which the first tab could
  // still act under the new cookie.
  await trial.post("faults", { path: "auth/get-session", kind: "delay", ms: 1500, times: 2 });
  const other = await context.newPage();
  // The new account has no gym: a pull under it would be refused, and the refusal takes the copy along.
  await signInByHand(other, trial, "new@tovrek.test");
  // Prompts the first tab to sync as if it had come to the front. If that tab is just being
  // reloaded, evaluate rejects, and that is no failure here.
  await page.evaluate(() => document.dispatchEvent(new Event("visibilitychange"))).catch(() => undefined);
  await expect(other.getByRole("heading", { name: "Set up your gym" })).toBeVisible();
  // The copy is still there, so the first tab did not pull under the new account.
  expect(await gymFiles(page)).toHaveLength(1);
});

test("whoever signs in after a lost sign-out stays there, also when a tab behind was just repeating it", async ({ page, trial, context }) => {
  await signIn(page, trial, "reception@tovrek.test");
  const behind = await context.newPage();
  // Runs before the page's own scripts on each load, so the app in this tab takes itself to be in
  // the background from the start.
  await behind.addInitScript(() => Object.defineProperty(document, "visibilityState", { value: "hidden" }));
  await openSynced(behind, "/staff/live");
  await page.goto("/staff/login");
  await trial.post("faults", { path: "auth/sign-out", kind: "no-answer", times: 1 });
  // The first fault leaves a sign-out without an answer; this one holds its repetition for three
  // seconds, during which the new account signs in.
  await trial.post("faults", { path: "auth/sign-out", kind: "delay", ms: 3000, times: 1 });
  const repeated = behind.waitForRequest(/auth\/sign-out/);
  await page.getByRole("button", { name: "Sign out", exact: true }).click();
  await repeated;
  await askForCode(page, "new@tovrek.test");
  await enterCode(page, await codeFor(trial, "new@tovrek.test"));
  await expect(page.getByRole("heading", { name: "Set up your gym" })).toBeVisible();
  // Until its late answer would have come.
  await page.waitForTimeout(3000);
  // One cookie left means that the late answer to the old sign-out did not take the new session
  // with it.
  expect(await context.cookies()).toHaveLength(1);
});

test("a sign-in that gets no answer keeps nobody out who signs in beside it", async ({ page, trial, context }) => {
  // Only one sign-in is held, and for longer than the test needs, so the second one gets its
  // answer at once.
  await trial.post("faults", { path: "auth/sign-in/email-otp", kind: "delay", ms: 100_000, times: 1 });
  await signInByHand(page, trial, "reception@tovrek.test");
  // Makes sure that the first sign-in has been sent and has used up the delay before the second
  // begins.
  await expect(page.getByRole("button", { name: "Working…" })).toBeVisible();
  const other = await context.newPage();
  await signInByHand(other, trial, "new@tovrek.test");
  await expect(other.getByRole("heading", { name: "Set up your gym" })).toBeVisible();
});
