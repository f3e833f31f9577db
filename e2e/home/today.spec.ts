/*
 * Follows the Today tab through good and bad connections: live answers, server errors, late
 * answers, no network and a change of day. The text beside the branch's name tells whether its day
 * is live or the phone's copy, and most tests wait for one to give way to the other. Tests that
 * need a copy sync the desk first and only then cut the network or hold back an answer. The last
 * ones check that rows stay in place and that the tab remains readable.
 */
import { button } from "../controls";
import { aGuest, openSyncedDesk } from "../front-desk/desk";
import { holdRequests } from "../hold-requests";
import { expect, test } from "../journey";
import { readAgain } from "../members/open-member";
import { moveToNextDay } from "../moment";
import { openTab } from "../open-tab";
import { cutOffTexts, enlargeText, seriousFindings, smallControls } from "../page-checks";
import { signIn } from "../sign-in";

test.use({ withinDay: true });

const SYNCED = /^Last synced/;

test("the owner opens a branch's day, and without an answer the phone's copy takes its place", async ({ page, trial }) => {
  await signIn(page, trial, "owner@tovrek.test");
  await page.goto("/staff/live");
  await expect(page.getByText("Owner", { exact: true })).toBeVisible();
  await expect(page.getByRole("button", { name: "Check in", exact: true })).toBeVisible();
  await page.getByRole("radio", { name: "Marine Drive" }).click();
  await expect(page.getByText(/^Marine Drive · today · \d+ arrivals?$/)).toBeVisible();
  // The same locator serves before and after the outage, so the copy has to list arrivals in the
  // same form as the live day.
  const arrivals = page.getByRole("button", { name: /, arrived .*, Covered$/ });
  await expect(arrivals.first()).toBeVisible();
  await expect(page.getByText(SYNCED)).toBeVisible();

  // Every path now fails, a thousand times over, which outlasts the test's requests. The post
  // without a fault further down ends it.
  await trial.post("faults", { path: "*", kind: "status", status: 500, times: 1000 });
  await page.reload();
  await expect(page.getByText("Server problem", { exact: true })).toBeVisible();
  await expect(page.getByRole("button", { name: "Find a member" })).toBeVisible();
  await page.getByRole("radio", { name: "Marine Drive" }).click();
  await expect(page.getByText(/^Marine Drive · .* · Offline copy$/)).toBeVisible();
  await expect(arrivals.first()).toBeVisible();

  await trial.post("faults");
  await page.reload();
  await expect(page.getByRole("button", { name: "Check in", exact: true })).toBeVisible();
});

test("a phone without a copy says so, and goes on when the server answers again", async ({ page, trial }) => {
  await signIn(page, trial, "reception@tovrek.test");
  // Set after signing in, which therefore still works. This phone has never synced a desk, so
  // there is no copy to fall back on.
  await trial.post("faults", { path: "me", kind: "no-answer", times: 1000 });
  await page.goto("/staff/live");
  await expect(page.getByText("API unavailable")).toBeVisible();
  await expect(page.getByText("No offline copy")).toBeVisible();
  await trial.post("faults");
  await page.getByRole("button", { name: "Try again" }).first().click();
  await expect(page.getByRole("button", { name: "Find a member" })).toBeVisible();
});

test("a start without a network goes straight to the phone's copy, with no word of something missing before", async ({ page, trial, context }) => {
  await openSyncedDesk(page, trial);
  // A reload without a network can only be served by the service worker, so it must be ready
  // before the cut. `void` drops the registration, which is no value to hand back to the test.
  await page.evaluate(async () => void (await navigator.serviceWorker.ready));
  // Installed for the reload, ahead of the page's scripts. It notes the headings at every change
  // of the document, so a message that stands for only a moment is caught too.
  await page.addInitScript(() => {
    const seen = new Set<string>();
    Object.assign(window, { seenTitles: seen });
    const note = () => {
      for (const { textContent } of document.querySelectorAll('[role="heading"], h1, h2, h3')) seen.add(textContent);
    };
    new MutationObserver(note).observe(document, { subtree: true, childList: true, characterData: true });
  });
  await context.setOffline(true);
  await page.reload();
  await page.getByRole("radio", { name: "Marine Drive" }).click();
  await expect(page.getByText(/^Marine Drive · .* · Offline copy$/)).toBeVisible();
  const titles = await page.evaluate(() => [...(window as unknown as { seenTitles: Set<string> }).seenTitles]);
  // Shows that the headings were really noted. With an empty list the next check would pass
  // without proving anything.
  expect(titles).toContain("Choose a branch");
  expect(titles.filter((title) => /unavailable|No /.test(title))).toEqual([]);
});

test("an answer that is only late brings the live figures after all", async ({ page, trial }) => {
  await openSyncedDesk(page, trial);
  const figures = page.getByRole("region", { name: "Key figures today" });
  // The pattern takes "/me" and "/me?data=…" but not "/members". It has to be in place before the
  // reload, so that this answer is the one that waits.
  const letAnswer = await holdRequests(page, /\/me(\?|$)/);
  await page.reload();
  await expect(page.getByRole("button", { name: "Find a member" })).toBeVisible();
  await expect(figures).toBeHidden();
  letAnswer();
  await expect(figures).toBeVisible();
});

test("after a short outage the day is live again by itself, in the branch that was chosen", async ({ page, trial, context, playwright }) => {
  // The guest arrives before the desk is synced, so that the copy holds this visit and the newest
  // row can be compared live and offline.
  const { name } = await aGuest(await playwright.request.newContext(), trial);
  await openSyncedDesk(page, trial);
  await page.getByRole("radio", { name: "Marine Drive" }).click();
  const offline = page.getByText(/^Marine Drive · .* · Offline copy$/);
  const newest = page.getByRole("button", { name: /, arrived / }).first();
  await expect(newest).toContainText(name);
  await expect(offline).toBeHidden();
  // The network goes while another tab is open, so it is the return to Today that must find the
  // copy.
  await openTab(page, "Members");
  await context.setOffline(true);
  await openTab(page, "Today");
  await expect(offline).toBeVisible();
  await expect(newest).toContainText(name);
  await context.setOffline(false);
  // No tap comes between the network's return and this, and the branch must still be the one
  // chosen at the start.
  await expect(offline).toBeHidden();
  await expect(page.getByText(/^Marine Drive · today · \d+ arrivals?$/)).toBeVisible();
});

test("after a night without a network the figures of yesterday stand nowhere as those of today", async ({ page, trial, context }) => {
  await openSyncedDesk(page, trial, "owner@tovrek.test");
  await page.getByRole("radio", { name: "Marine Drive" }).click();
  const figures = page.getByRole("region", { name: "Key figures today" });
  await expect(figures).toContainText("Collected today");
  await context.setOffline(true);
  // The day changes while the phone is offline, so no figures for the new day can be fetched.
  // Yesterday's have to disappear, and the arrivals start from 0 instead of carrying over.
  await moveToNextDay(page);
  await readAgain(page);
  await expect(page.getByText("Needs internet", { exact: true })).toBeVisible();
  await expect(figures).toBeHidden();
  await expect(page.getByText("Marine Drive · today · 0 arrivals")).toBeVisible();
  await expect(page.getByText("0 visits today · 0 branches")).toBeVisible();
});

test("a follow-up is no longer due when staff come back from it, also where its answer was lost", async ({ page, trial }) => {
  await openSyncedDesk(page, trial);
  const due = page.getByRole("region", { name: "Needs attention" }).getByRole("button", { name: /^No current period: / });
  // Takes the first run of digits in the label, so "No current period: 4 members" gives 4.
  const dueCount = async () => Number(/\d+/.exec((await due.getAttribute("aria-label"))!)![0]);
  const before = await dueCount();
  await due.click();
  await page
    .getByRole("button", { name: /, No period/ })
    .first()
    .click();
  await trial.post("faults", { path: "members.archive", kind: "lost-answer", times: 1 });
  await button(page, "Archive").click();
  await page
    .getByRole("alertdialog")
    .getByRole("button", { name: /^Archive/ })
    .click();
  // The archive took effect although its answer was lost, and the record has to find that out:
  // "Restore" stands only on an archived member.
  await expect(button(page, "Restore")).toBeVisible();
  await openTab(page, "Today");
  // One member was archived, so a count of 4 must become 3. The tab may need a moment to hear of
  // it, hence the repeated reading.
  await expect.poll(dueCount).toBe(before - 1);
});

test("the row of a branch stays under the finger while its arrivals are on their way", async ({ page, trial }) => {
  await openSyncedDesk(page, trial);
  await page.getByRole("radio", { name: "Marine Drive" }).click();
  const branch = page.getByRole("button", { name: /^Fort Kochi: / });
  const placeOf = async () => Math.round((await branch.boundingBox())!.y);
  // With the row at the top edge, whatever grows or shrinks above it would shift it, and the place
  // is measured from the edge of the window.
  await branch.evaluate((row) => row.scrollIntoView({ block: "start" }));
  const place = await placeOf();
  await branch.click();
  await expect(page.getByText(/^Fort Kochi · today · /)).toBeVisible();
  expect(await placeOf()).toBe(place);
});

for (const colorScheme of ["light", "dark"] as const) {
  test(`the tab meets the accessibility rules in ${colorScheme}, also at twice the text size`, async ({ page, trial }) => {
    await page.emulateMedia({ colorScheme });
    await signIn(page, trial, "owner@tovrek.test");
    await page.goto("/staff/live");
    await page.getByRole("radio", { name: "Marine Drive" }).click();
    // Waits until the branch's day is open, so that its rows and controls are part of what is
    // checked.
    await expect(page.getByRole("button", { name: "Refresh arrivals" })).toBeVisible();
    expect([await seriousFindings(page), await smallControls(page)]).toEqual([[], []]);
    await page.setViewportSize({ width: 320, height: 640 });
    await enlargeText(page);
    await expect.poll(() => cutOffTexts(page)).toEqual([]);
  });
}
