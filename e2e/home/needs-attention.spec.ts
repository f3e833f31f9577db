/*
 * Drives the screen for saves that the server refused, from its opening to sending again or
 * discarding. Most tests start from one helper, which leaves a single refused check-in on the
 * phone, opens its card and returns the gym, the member and a function that reads the new visits
 * from the trial. That function lets a test compare what the screen says with what was really
 * counted. Where the network is cut or storage is made to fail, the test sets this up before the
 * step that should meet it.
 */
import type { Page } from "@playwright/test";
import { button, panel, press } from "../controls";
import { keepCheckInToBeRefused, newVisitsOf, openSyncedDesk } from "../front-desk/desk";
import { expect, type Trial, test } from "../journey";
import { openTab } from "../open-tab";
import { cutOffTexts, enlargeText, seriousFindings, smallControls } from "../page-checks";
import { signIn } from "../sign-in";

const retry = (page: Page) => page.getByRole("button", { name: "Retry same save" });
const allClear = (page: Page) => page.getByText("All clear", { exact: true });

/** A check-in whose answer never came, and which the server then refuses once. */
async function openRefusedCheckIn(page: Page, trial: Trial) {
  const { gymId } = await openSyncedDesk(page, trial);
  const member = await keepCheckInToBeRefused(page, trial, gymId);
  const visits = await newVisitsOf(trial, member.id);

  await openTab(page, "Today");
  await page.getByRole("button", { name: "Sync now" }).last().click();
  // The button's name carries the count, so this also proves that exactly one save was refused.
  // `last()` picks one where the name occurs more than once, which a click would otherwise reject.
  await page.getByRole("button", { name: "1 saves need attention. Open Needs attention." }).last().click();
  await expect(page.getByText(`${member.displayName} · ${member.memberNumber}`, { exact: true })).toBeVisible();
  await expect(page.getByText("member not active at arrival", { exact: true })).toBeVisible();
  return { gymId, member, visits };
}

test("a refused check-in is sent again from its card and counts once", async ({ page, trial }) => {
  const { visits } = await openRefusedCheckIn(page, trial);
  // The double tap is the point: two quick presses must still end in one visit. Matching against
  // an array of one also fails on a second entry.
  await retry(page).dblclick();
  await expect(allClear(page)).toBeVisible();
  expect(await visits()).toMatchObject([{ recordedOffline: true }]);
});

test("the way home and the follow-ups lead to the tabs that are open", async ({ page, trial }) => {
  await openRefusedCheckIn(page, trial);
  await page.getByRole("button", { name: /^No current period: / }).click();
  await expect(page.getByRole("radio", { name: /^No period/ })).toBeChecked();
  await page.getByRole("button", { name: /need attention/ }).click();
  await page.getByRole("button", { name: "Back to live staff home" }).click();
  await expect(page.getByRole("tab", { name: "Today" })).toBeVisible();
  // A second tab bar would mean that the way home had laid a new set of tabs over the open one.
  await expect(page.locator('[role="tablist"]')).toHaveCount(1);
});

test("a follow-up opens its list above what is typed in that tab", async ({ page, trial }) => {
  await signIn(page, trial, "owner@tovrek.test");
  await page.goto("/staff/live/members");
  await page.getByRole("button", { name: "Add member" }).click();
  const name = page.getByLabel("Member name (required)");
  await name.fill("Rani Paul");
  await openTab(page, "More");
  await page.getByRole("link", { name: /^Needs attention/ }).click();
  await page.getByRole("button", { name: /^No current period: / }).click();
  await expect(page.getByRole("radio", { name: /^No period/ })).toBeChecked();
  // The list lies above the form in the same tab. Tapping the tab uncovers the form, which must
  // still hold the name that was never saved.
  await page.getByRole("tab", { name: "Members" }).click();
  await expect(name).toBeVisible();
  await expect(name).toHaveValue("Rani Paul");
});

test("sent again without a network it waits on this phone, and counts once when the network is back", async ({ page, trial, context }) => {
  const { visits } = await openRefusedCheckIn(page, trial);
  // Cut before the tap, so the retry cannot reach the server. The card goes away all the same,
  // because the save now counts as waiting, "1 to send", and no longer as refused.
  await context.setOffline(true);
  await retry(page).click();
  await expect(allClear(page)).toBeVisible();
  await expect(page.getByText(/1 to send$/).last()).toBeVisible();
  await context.setOffline(false);
  await page.getByRole("button", { name: "Sync now" }).last().click();
  // The visit reaches the server some time after the tap on sync, so the count is asked for until
  // it is one.
  await expect.poll(visits).toHaveLength(1);
});

test("a discarded check-in leaves nothing behind, on this phone or on the server", async ({ page, trial }) => {
  const { gymId, member, visits } = await openRefusedCheckIn(page, trial);
  await page.goto(`/staff/live/members/${member.id}?businessId=${gymId}`);
  await expect(panel(page, "Recent visits").getByText("Refused", { exact: true })).toBeVisible();
  await expect(panel(page, "Today at this gym")).toContainText("Not checked in");
  // That nothing is there would also hold on a page still loading. The two checks before it make
  // sure that the record has been drawn.
  await expect(button(page, /^Check out/)).toHaveCount(0);
  await press(page, "Open Needs attention");
  // Until the names are read, the buttons below them still move.
  await expect(page.getByText(`${member.displayName} · ${member.memberNumber}`, { exact: true }).filter({ visible: true })).toBeVisible();
  // The second tap must not be taken for the answer.
  await page.getByRole("button", { name: "Discard…" }).dblclick();
  const discard = page.getByRole("button", { name: "Discard this save" });
  // The whole button has to be on the screen, without scrolling, since `click` would scroll to it
  // and hide the difference.
  await expect(discard).toBeInViewport({ ratio: 1 });
  await discard.click();
  await expect(allClear(page)).toBeVisible();
  // Only after a finished sync does an empty list of visits prove anything. Before it, the
  // check-in might merely not have been sent yet.
  await expect(page.getByText("Last synced just now", { exact: true }).last()).toBeVisible();
  expect(await visits()).toEqual([]);
});

test("the follow-ups are there as soon as the network is", async ({ page, trial, context }) => {
  await openSyncedDesk(page, trial);
  await openTab(page, "More");
  const open = page.getByRole("link", { name: /^Needs attention/ });
  await expect(open).toBeVisible();
  await context.setOffline(true);
  await open.click();
  await expect(page.getByText("Needs internet", { exact: true })).toBeVisible();
  await context.setOffline(false);
  // Nothing is pressed after the network returns, so the follow-ups have to load by themselves.
  await expect(page.getByRole("button", { name: /^No current period: / }).filter({ visible: true })).toBeVisible();
});

test("saves that cannot be read are not taken for none", async ({ page, trial }) => {
  const { gymId } = await openRefusedCheckIn(page, trial);
  // Runs before the page's own scripts at the next load, which is why the `goto` comes after it.
  // Reading a database key then throws until `keysAreBack` stands on `window`, while other reads
  // go through. A new load would drop that mark and lock the keys again.
  await page.addInitScript(() => {
    const read = IDBObjectStore.prototype.get;
    IDBObjectStore.prototype.get = function (key) {
      if (!("keysAreBack" in window) && String(key).startsWith("tovrek-staff-db-key-")) throw new Error("locked");
      return read.call(this, key);
    };
  });
  await page.goto(`/staff/live/needs-attention?businessId=${gymId}`);
  await expect(page.getByText("Unsent saves could not be read")).toBeVisible();
  await expect(allClear(page)).toBeHidden();
  await page.evaluate(() => Object.assign(window, { keysAreBack: true }));
  // A sync that was under way may have read them again by itself.
  await expect(async () => {
    // The whole block is repeated until it passes. The short timeouts end a round quickly when
    // "Try again" vanishes between the look and the click, and the next round then finds the retry
    // button.
    if (!(await retry(page).isVisible())) await page.getByRole("button", { name: "Try again" }).click({ timeout: 1000 });
    await expect(retry(page)).toBeVisible({ timeout: 1000 });
  }).toPass();
});

for (const colorScheme of ["light", "dark"] as const) {
  test(`the screen can be read and used by everybody in ${colorScheme}`, async ({ page, trial }) => {
    await page.emulateMedia({ colorScheme });
    const { gymId } = await openRefusedCheckIn(page, trial);
    await page.goto(`/staff/live/needs-attention?businessId=${gymId}`);
    // Opened first, so that the question about discarding is checked along with the cards.
    await page.getByRole("button", { name: "Discard…" }).click();
    expect(await seriousFindings(page)).toEqual([]);
    expect(await smallControls(page)).toEqual([]);
    await page.setViewportSize({ width: 320, height: 640 });
    await enlargeText(page);
    // The list lays its cards out once more for the new width.
    await expect.poll(() => cutOffTexts(page)).toEqual([]);
  });
}
