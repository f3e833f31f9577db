/*
 * Plays a staff member who adds a new gym member in the browser, with the network and the server
 * in good and bad states, and compares what the page says with what the server has stored.
 * openForm leads from a synced desk to the form with the name filled in; after that a test sets
 * faults or blocks calls, presses the button and counts the records by name. Tests that lose the
 * network do so only after the first sync, because the phone needs its own copy of the gym to go
 * on working. Faults have to be set before the press that should meet them.
 */
import type { Page } from "@playwright/test";
import { expect, type Trial, test } from "../journey";
import { signInToGym } from "../members/open-member";
import { openTab } from "../open-tab";
import { cutOffTexts, enlargeText, seriousFindings, smallControls } from "../page-checks";
import { sentCalls } from "../sent-calls";
import { openSyncedDesk, pressCheckIn, type StoredMember, type StoredVisit, searchMembers, waitForSync } from "./desk";

/**
 * stored() finds its records by this exact name, so the counts hold only while no other member
 * bears it.
 */
const NAME = "Zubin Quartermaine";

async function openForm(page: Page, trial: Trial, email?: string): Promise<void> {
  const { gymId } = await openSyncedDesk(page, trial, email);
  await page.goto(`/staff/live/members/add?businessId=${gymId}`);
  // The blanks around the name are meant to be trimmed: stored() compares with the bare name and
  // would not find a record that kept them.
  await page.getByLabel("Member name (required)").fill(` ${NAME} `);
}

/**
 * The list's button that opens the form and the button that submits it bear the same name, so this
 * helper serves for both steps.
 */
const add = (page: Page) => page.getByRole("button", { name: "Add member" }).click();
/**
 * Asks the server and not the page, so a member who still waits on the phone is not in the result.
 */
const stored = async (trial: Trial) => (await trial.get<StoredMember[]>("records?kind=members")).filter(({ displayName }) => displayName === NAME);

test("a new member gets the next number, once however often the button is tapped; a taken number is told at its field", async ({ page, trial }) => {
  await openForm(page, trial, "owner@tovrek.test");
  await page.getByLabel("Member number (optional)").fill("0001");
  await add(page);
  await expect(page.getByText("This member number is already in use. Choose another.")).toBeVisible();
  await expect(page.getByLabel("Member number (optional)")).toBeFocused();
  // An empty number leaves the choice to the application. The check below then wants exactly four
  // digits: 0042 passes, 42 and 00042 do not.
  await page.getByLabel("Member number (optional)").fill("");
  await page.getByRole("radio", { name: "Fort Kochi" }).click();
  await page.getByRole("button", { name: "Add member" }).dblclick();
  // Only hex digits and hyphens match, 36 of them, so the address of a member still waiting on the
  // phone, which starts with "local", would fail here.
  await expect(page).toHaveURL(/\/staff\/live\/members\/[0-9a-f-]{36}/);
  // An array given to toMatchObject must also agree in length, so a second record from the second
  // tap fails the test.
  expect(await stored(trial)).toMatchObject([{ displayName: NAME, memberNumber: expect.stringMatching(/^\d{4}$/) }]);
});

test("the field that is typed in stays above the keyboard and the button", async ({ page, trial }) => {
  await openForm(page, trial);
  const field = page.getByLabel("Email (optional)");
  await field.click();
  // As the keyboard leaves it.
  await page.setViewportSize({ width: 360, height: 380 });
  // A ratio of 1 asks for the whole button; without it a single visible pixel would do.
  await expect(page.getByRole("button", { name: "Add member" })).toBeInViewport({ ratio: 1 });
  const isUncovered = () =>
    field.evaluate((input) => {
      const { left, top, bottom } = input.getBoundingClientRect();
      // Looks up what lies on top 20 pixels in from the left, one pixel inside the upper and the
      // lower edge. For a field from 100 to 148 those are 101 and 147. A button over either point,
      // or a point outside the window, gives something other than the input.
      return [top, bottom].every((y) => document.elementFromPoint(left + 20, y === top ? y + 1 : y - 1) === input);
    });
  await expect.poll(isUncovered).toBe(true);
});

test("a member whose referral could not be saved is there all the same, and staff are told", async ({ page, trial }) => {
  await openForm(page, trial, "owner@tovrek.test");
  await page.getByLabel("Search members to set as the referrer").fill("anna");
  await page
    .getByRole("button", { name: /^Set Anna .* as the referrer$/ })
    .first()
    .click();
  // Fails the call for the referral alone, so the member is created first and the page is left
  // with half a success.
  await trial.post("faults", { path: "members.setReferral", kind: "status", status: 500 });
  await add(page);
  await expect(page.getByText("The member was added, but the referral was not saved. Set it from the member record.")).toBeVisible();
  await page.getByRole("button", { name: "OK" }).click();
  await expect(page).toHaveURL(/\/staff\/live\/members\/[0-9a-f-]{36}/);
  expect(await stored(trial)).toHaveLength(1);
});

test("a new member whose record can't be loaded is said to be added, so that nobody enters them once more", async ({ page, trial }) => {
  // Neither the server tells of them nor this phone, which has no copy of the gym yet.
  for (const path of ["members.get", "staffSync.pull"]) await trial.post("faults", { path, kind: "status", status: 500, times: 1000 });
  // Signs in after the faults are set and without waiting for a sync. A synced desk would already
  // hold a copy and the record could be shown from it.
  const { gymId } = await signInToGym(page, trial, "reception@tovrek.test");
  await page.goto(`/staff/live/members/add?businessId=${gymId}`);
  await page.getByLabel("Member name (required)").fill(NAME);
  await add(page);
  await expect(page.getByRole("region", { name: "Member details unavailable" })).toBeVisible();
  await expect(page.getByText(/^The member was added\./)).toBeVisible();
  // Posting no fault lifts the earlier ones, which would otherwise last for 1000 calls. The page
  // has to recover by itself, as nothing reloads it.
  await trial.post("faults");
  await expect(page.getByRole("heading", { name: NAME })).toBeVisible();
});

// With a lost answer the server may already have the member when the phone sends again, so the
// danger is a second record; in the other two cases it is that none arrives.
for (const { rule, fault } of [
  { rule: "the answer was lost", fault: { kind: "lost-answer" } },
  { rule: "nothing reached the server", fault: { kind: "no-answer" } },
  { rule: "the server was out of order", fault: { kind: "status", status: 503 } },
]) {
  test(`a new member is on the books once when ${rule}`, async ({ page, trial }) => {
    await openForm(page, trial);
    // Fails one call only, so that the sync further down gets through.
    await trial.post("faults", { path: "members.create", times: 1, ...fault });
    await add(page);
    await expect(page).toHaveURL(/\/staff\/live\/members\/local/);
    await openTab(page, "Today");
    await page.getByRole("button", { name: "Sync now" }).click();
    await waitForSync(page);
    await expect.poll(() => stored(trial)).toHaveLength(1);
  });
}

/** Adds a member and checks them in, both without the server. */
async function addAndCheckInUnsent(page: Page, memberNumber = ""): Promise<void> {
  await openTab(page, "Members");
  // A late answer about the account still counts for a moment: the form then opens as with a network.
  await expect(async () => {
    // An attempt that opened the form too early leaves the page there, so the next one first
    // returns to the list. toPass repeats the block until the notice about the missing connection
    // shows.
    const back = page.getByRole("button", { name: "Back to members" });
    if (await back.isVisible()) await back.click();
    await add(page);
    await expect(page.getByText("No connection. The member sends when the phone is online.")).toBeVisible({ timeout: 5000 });
  }).toPass();
  // Filled in after the loop, since a repeated attempt opens the form anew.
  await page.getByLabel("Member name (required)").fill(NAME);
  await page.getByLabel("Member number (optional)").fill(memberNumber);
  await add(page);
  await pressCheckIn(page);
  await page.getByRole("radio", { name: "Marine Drive" }).click();
  await page.getByRole("button", { name: "Record live check-in" }).click();
  await expect(page.getByText("Saved on this phone", { exact: true })).toBeVisible();
}

test("a member added without a network is checked in while still unsent, and both arrive once after a restart", async ({ page, trial, context }) => {
  await openSyncedDesk(page, trial);
  // Blocks the API calls alone. The page's own files still load, so the restart below needs no
  // service worker.
  await context.route("**/api/**", (request) => request.abort());
  // This time and savedAt enclose the tap. An arrival stamped when the visit is sent would be
  // later than savedAt and fail the comparison at the end.
  const startedAt = Date.now();
  await addAndCheckInUnsent(page);
  const savedAt = Date.now();

  // Loading the page anew drops what it held in memory, so the two waiting entries, member and
  // visit, must come from the phone's storage.
  await page.goto("/staff/live");
  await expect(page.getByText(/2 to send/)).toBeVisible();
  expect(await stored(trial)).toEqual([]);
  await context.unroute("**/api/**");
  await page.getByRole("button", { name: "Sync now" }).click();
  await waitForSync(page);
  const [member, ...others] = await stored(trial);
  expect(others).toEqual([]);
  // Matched by the id the server gave the member, so a visit sent under another id would not be
  // counted.
  const visits = (await trial.get<StoredVisit[]>("records?kind=visits")).filter(({ memberId }) => memberId === member?.id);
  expect(visits).toHaveLength(1);
  const arrivedAt = Date.parse(visits[0]!.arrivedAt);
  expect([arrivedAt >= startedAt, arrivedAt <= savedAt]).toEqual([true, true]);

  await page.getByRole("button", { name: "Members", exact: true }).click();
  await searchMembers(page, "Quarter");
  // The entry made on the phone and the one pulled from the server must have become one.
  await expect(page.getByText(NAME)).toHaveCount(1);
});

test("a check-in that is open while its new member is sent is recorded for them", async ({ page, trial, context }) => {
  await openSyncedDesk(page, trial);
  await openTab(page, "Members");
  await expect(page.getByText(/saved on this phone/)).toBeVisible();
  // setOffline cuts off the page's files too, unlike a blocked API route, so the service worker
  // has to be active before it.
  await page.evaluate(() => navigator.serviceWorker.ready);
  await context.setOffline(true);
  await add(page);
  await page.getByLabel("Member name (required)").fill(NAME);
  await add(page);
  await pressCheckIn(page);
  await page.getByRole("radio", { name: "Marine Drive" }).click();
  // The network returns while the check-in form is open with its branch chosen; the member is sent
  // behind it and the form must follow.
  await context.setOffline(false);
  // The pull that follows tells that this phone knows of the answer.
  const calls = async () => (await sentCalls(trial)).map(({ path }) => path);
  await expect.poll(async () => (await calls()).join()).toMatch(/members\.create,.*staffSync\.pull/);
  await page.getByRole("button", { name: "Record live check-in" }).click();
  await expect(page.getByText("Live check-in recorded", { exact: true })).toBeVisible();
  const [member] = await stored(trial);
  expect((await trial.get<StoredVisit[]>("records?kind=visits")).filter(({ memberId }) => memberId === member!.id)).toHaveLength(1);
});

test("a member whose number was given away meanwhile is refused with its reason, and the check-in waits for the decision", async ({ page, trial, context }) => {
  await openSyncedDesk(page, trial);
  await context.route("**/api/**", (request) => request.abort());
  // The phone accepts the used number; the refusal comes only when the member is sent.
  await addAndCheckInUnsent(page, "0001");
  await context.unroute("**/api/**");
  await openTab(page, "Today");
  // The 2 counts the refused member and the check-in that depends on them.
  await page.getByRole("button", { name: /^2 .*Open Needs attention\.$/ }).click();
  await expect(page.getByText("member number is already taken")).toBeVisible();
  await expect(page.getByText(/^The member for this check-in .* resolve the new member first and retry\.$/)).toBeVisible();
  expect(await stored(trial)).toEqual([]);
});

for (const colorScheme of ["light", "dark"] as const) {
  test(`the form meets the accessibility rules in ${colorScheme}, also at twice the text size`, async ({ page, trial }) => {
    await page.emulateMedia({ colorScheme });
    await page.setViewportSize({ width: 320, height: 640 });
    await openForm(page, trial, "owner@tovrek.test");
    // Removes the name that openForm typed, so the checks below meet the form with its error
    // message and its search results showing.
    await page.getByLabel("Member name (required)").fill("");
    await page.getByLabel("Search members to set as the referrer").fill("anna");
    await expect(page.getByRole("button", { name: /^Set Anna/ }).first()).toBeVisible();
    await add(page);
    await expect(page.getByText("Enter a member name of up to 120 characters.")).toBeInViewport();
    // Comparing both lists at once lets a failure show the findings of both.
    expect([await seriousFindings(page), await smallControls(page)]).toEqual([[], []]);
    await enlargeText(page);
    expect(await cutOffTexts(page)).toEqual([]);
  });
}
