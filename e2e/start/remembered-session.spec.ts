/*
 * Checks how long a phone keeps a gym's data, and what takes it away: a week without the server, a
 * sign-out, or lost access. The tests start from a synced desk, and three of them add one check-in
 * that cannot be sent, so that there is something to lose. Server behaviour is steered through
 * `trial.post`, with faults set before the step that meets them. The storage helpers `gymFiles`
 * and `rememberedNames` then show what is left, whatever the screen says.
 */
import type { Page } from "@playwright/test";
import { anActiveMember, openSyncedDesk } from "../front-desk/desk";
import { goWithinPage } from "../go-within-page";
import { gymFiles, rememberedNames } from "../gym-files";
import { holdRequests } from "../hold-requests";
import { expect, type Trial, test } from "../journey";
import { today } from "./sign-in-by-hand";

const DAY_MS = 86_400_000;

async function serverAway(trial: Trial): Promise<void> {
  // Ten thousand repeats are far more than a test uses up, so retries in the background do not
  // bring the server back halfway.
  await trial.post("faults", { path: "*", kind: "no-answer", times: 10_000 });
  await trial.post("faults", { path: "auth/get-session", kind: "no-answer", times: 10_000 });
}

test("with the server away the gym opens for a week, and not longer", async ({ page, trial }) => {
  await openSyncedDesk(page, trial);
  await serverAway(trial);
  // 6.9 days are 596,160,000 ms, just under the 604,800,000 ms of a full week. `Date.now()` runs
  // in the test process, whose clock is not moved, so the 7.1 days further down also count from
  // the real present and are not added to these.
  await page.clock.install({ time: Date.now() + 6.9 * DAY_MS });
  await page.goto("/");
  await expect(today(page)).toBeVisible();
  await expect(page.getByRole("button", { name: "Find a member" })).toBeVisible();

  await page.clock.setSystemTime(Date.now() + 7.1 * DAY_MS);
  await page.goto("/staff/login");
  await expect(page.getByText("The staff API is not reachable right now.")).toBeVisible();
  // Posted without a body, `faults` lifts the faults set earlier, which is why the retry can
  // succeed. The account then shows without a new code: the week limits use without the server,
  // not the session itself.
  await trial.post("faults");
  await page.getByRole("button", { name: "Try again" }).click();
  await expect(page.getByText("reception@tovrek.test")).toBeVisible();
});

/** A check-in that cannot be sent, so that the phone holds an unsent save. */
async function keepACheckIn(page: Page, trial: Trial): Promise<void> {
  const { gymId } = await openSyncedDesk(page, trial);
  const { id } = await anActiveMember(trial);
  // The live attempt fails once, which makes the application keep the check-in on the phone.
  // Sending it later goes through `recordOffline`, and that stays silent for the rest of the test,
  // so the count of one unsent save holds.
  await trial.post("faults", { path: "attendanceVisits.record", kind: "no-answer", times: 1 });
  await trial.post("faults", { path: "attendanceVisits.recordOffline", kind: "no-answer", times: 10_000 });
  await page.goto(`/staff/live/members/check-in/${id}?businessId=${gymId}`);
  await page.getByRole("radio", { name: "Fort Kochi" }).click();
  await page.getByRole("button", { name: "Record live check-in" }).click();
  // Callers leave the page straight after this, so the save has to be confirmed as stored first.
  await expect(page.getByText("Saved on this phone", { exact: true })).toBeVisible();
}

test("a sign-out names the unsent saves, can be taken back, and leaves nothing of the gym, however slow the server is", async ({ page, trial }) => {
  await keepACheckIn(page, trial);
  await page.goto("/staff/login");
  await page.getByRole("button", { name: "Sign out", exact: true }).click();
  await expect(page.getByText("1 unsent item will be lost. Send them before signing out, or they are discarded with this phone's copy.")).toBeVisible();
  await page.getByRole("button", { name: "Keep me signed in" }).click();
  // Taking the sign-out back must leave the gym's file, and the unsent check-in with it, where it
  // was.
  expect(await gymFiles(page)).toHaveLength(1);

  await trial.post("faults", { path: "auth/sign-out", kind: "delay", ms: 2500, times: 1 });
  await page.getByRole("button", { name: "Sign out", exact: true }).click();
  await page.getByRole("button", { name: "Sign out and discard 1 unsent save" }).click();
  await expect.poll(() => gymFiles(page)).toEqual([]);
  // The gym's screens open while the server takes its time, with a session that it still accepts.
  await goWithinPage(page, "/staff/live");
  await expect(page.getByText("Session ended")).toBeVisible();
  // Looked at a second time because opening the gym's screens during the slow sign-out could have
  // fetched and stored the gym again.
  expect(await gymFiles(page)).toEqual([]);
  expect(await rememberedNames(page)).toEqual([]);
  await page.getByRole("button", { name: "Go to staff sign-in" }).click();
  await expect(page.getByRole("button", { name: "Send code" })).toBeVisible();
});

test("whoever was removed while the application was closed keeps nothing of the gym, and hears which saves went with it", async ({ page, trial }) => {
  await keepACheckIn(page, trial);
  // Leaving for a blank page stops the application, so access ends while nothing of it is running
  // to notice.
  await page.goto("about:blank");
  await trial.post("access", { email: "reception@tovrek.test", ended: true });
  await page.goto("/");
  await expect(page.getByText("1 unsent save (including cash reports) was discarded because your access to that gym was removed.")).toBeVisible();
  expect(await gymFiles(page)).toEqual([]);
  await page.getByRole("button", { name: "Open live staff app" }).click();
  await expect(page.getByText("No gym access yet")).toBeVisible();
});

test("whoever has arrived at the waiting screen before the server's word on the lost gym hears of the saves there", async ({ page, trial }) => {
  await keepACheckIn(page, trial);
  await page.goto("about:blank");
  await trial.post("access", { email: "reception@tovrek.test", ended: true });
  // Holding the pull fixes the order: the waiting screen is reached first, and the news of the
  // lost gym comes after it. Without the hold either could win. The release therefore follows the
  // check for that screen, and the news has to arrive as a dialog over it.
  const letAnswer = await holdRequests(page, /staffSync\/pull/);
  await page.goto("/");
  await expect(page.getByText("No gym access yet")).toBeVisible();
  letAnswer();
  const notice = page.getByRole("alertdialog", { name: "Unsent saves were discarded" });
  await expect(notice).toContainText("1 unsent save (including cash reports) was discarded because your access to that gym was removed.");
  await notice.getByRole("button", { name: "OK" }).click();
  expect(await gymFiles(page)).toEqual([]);
});
