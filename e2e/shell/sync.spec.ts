/*
 * Follows one gym through its syncs: the first one, one without a network, one on return to the
 * front, and those that find the session or the access gone. Most tests start from a gym that has
 * finished syncing, then change the server, the cookies or the network and set off the next call.
 * What the page sent is read from the trial's list of calls, which shows both that a call came and
 * that no more followed.
 */
import type { Page } from "@playwright/test";
import { gymFiles } from "../gym-files";
import { expect, type Trial, test } from "../journey";
import { sentCalls } from "../sent-calls";
import { signIn } from "../sign-in";

const syncNow = (page: Page) => page.getByRole("button", { name: "Sync now" });

async function openSyncedGym(page: Page, trial: Trial): Promise<void> {
  await signIn(page, trial, "reception@tovrek.test");
  await page.goto("/staff/live");
  // The exact match matters: "Offline · Last synced just now" contains the same words.
  await expect(page.getByText("Last synced just now", { exact: true })).toBeVisible();
  await expect(syncNow(page)).toBeEnabled();
}

const asked = async (trial: Trial) => (await sentCalls(trial)).map(({ path }) => path);

test("the first sync says what is going on", async ({ page, trial }) => {
  // Slows the pull so that the texts about the running sync stay long enough to be seen.
  await trial.post("faults", { path: "staffSync.pull", kind: "delay", ms: 1500 });
  await signIn(page, trial, "reception@tovrek.test");
  await page.goto("/staff/live");
  await expect(page.getByText("Syncing… · downloading…")).toBeVisible();
  await expect(page.getByRole("button", { name: "Syncing", exact: true })).toBeDisabled();
  await expect(page.getByText("Last synced just now", { exact: true })).toBeVisible();
});

test("the bar tells of a missing network without an alarm, and catches up on the button", async ({ page, trial, context }) => {
  await openSyncedGym(page, trial);
  await context.setOffline(true);
  await expect(page.getByText("Offline · Last synced just now", { exact: true })).toBeVisible();
  await syncNow(page).click();
  await expect(page.getByText("Offline · Syncing…")).toBeVisible();
  // No second press follows: the sync begun offline has to finish by itself once the network is
  // back.
  await context.setOffline(false);
  await expect(page.getByText("Last synced just now", { exact: true })).toBeVisible();
  await expect(syncNow(page)).toBeEnabled();
});

test("a return to the front brings what happened meanwhile", async ({ page, trial }) => {
  await openSyncedGym(page, trial);
  // Marks where the list ends now, because opening the gym has already pulled once and would
  // satisfy the check below.
  const before = (await asked(trial)).length;
  await page.evaluate(() => document.dispatchEvent(new Event("visibilitychange")));
  await expect.poll(async () => (await asked(trial)).slice(before)).toContain("staffSync.pull");
});

test("a session that ends leads to sign-in, once", async ({ page, trial, context }) => {
  await openSyncedGym(page, trial);
  // The open page does not notice this; only the sync that follows is refused.
  await context.clearCookies();
  await syncNow(page).click();
  await expect(page.getByRole("heading", { name: "Staff sign-in" })).toBeVisible();
  await expect(page.getByRole("button", { name: "Send code" })).toBeVisible();
  const calls = await asked(trial);
  // A page that kept asking without a session would add calls within this second, and the lists
  // would differ.
  await page.waitForTimeout(1000);
  expect(await asked(trial)).toEqual(calls);
});

test("access that ends while the gym is open leads to sign-in and takes the gym's copy along", async ({ page, trial }) => {
  await openSyncedGym(page, trial);
  // Shows that there is a copy to lose, without which the final 0 would prove nothing.
  expect(await gymFiles(page)).toHaveLength(1);
  await trial.post("access", { email: "reception@tovrek.test", ended: true });
  await syncNow(page).click();
  await expect(page.getByRole("heading", { name: "Staff sign-in" })).toBeVisible();
  // Polled, since the file may go a little later than the heading appears.
  await expect.poll(() => gymFiles(page)).toHaveLength(0);
});

test("one refusal for want of a session starts the live area anew, without a loop", async ({ page, trial }) => {
  await signIn(page, trial, "owner@tovrek.test");
  await page.goto("/staff/live/finance");
  // The bell's number shows that the first unread call was answered, so the single refusal below
  // is kept for the next one.
  await expect(page.getByRole("button", { name: "Notifications, 5 unread" })).toBeVisible();
  await trial.post("faults", { path: "staffNotifications.unread", kind: "status", status: 401, times: 1 });
  await page.getByRole("tab", { name: "Attendance" }).click();
  await expect(page).toHaveURL("/staff/live");
  await expect(page.getByText("Last synced just now", { exact: true })).toBeVisible();
  // The start leads to Today and not to the pressed Attendance; with the refusal used up, the gym
  // syncs normally.
  await expect(page.getByRole("tab", { name: "Today" })).toHaveAttribute("aria-selected", "true");
});
