/*
 * Walks through a day of attendance in the browser: checking out, correcting, invalidating and
 * adding visits, with and without a network. The steps are taken on the page, and most results are
 * then compared with the server's records, so that a screen that merely looks right does not pass.
 * Several tests make a call fail or hang, let it be sent again, and check the request keys to see
 * that the repeat was the same request. Expected counts are read from the stored visits rather
 * than written down.
 */
import { button, panel } from "../controls";
import { aGuest, openSyncedDesk, waitForSync } from "../front-desk/desk";
import { expect, test } from "../journey";
import { openTab } from "../open-tab";
import { seriousFindings, smallControls } from "../page-checks";
import { sentKeys } from "../sent-calls";
import { card, openDay, showLog } from "./attendance-desk";

test.use({ withinDay: true });

/**
 * Hours and minutes on the gym's clock, five and a half hours ahead of UTC: 04:00 UTC gives
 * "09:30".
 */
const gymTime = (instant: string) => new Date(Date.parse(instant) + 5.5 * 3_600_000).toISOString().slice(11, 16);

test("a day at the desk: who is in, who left, what was wrong, and how other days went", async ({ page, trial, request }) => {
  const { name, visit } = await aGuest(request, trial);
  const { desk } = await openDay(page, trial);
  await expect(page.getByRole("heading", { name: `${(await desk.arrivals()).length} checked in today` })).toBeVisible();
  // Seven days back is the same weekday, which is what the sentence on the page compares with.
  await expect(page.getByText(`${(await desk.arrivals(7)).length} arrivals the same weekday last week.`)).toBeVisible();

  // This list drops a visit once it is checked out, so the hidden card shows that the page took
  // the change in, and the stored record shows that the server did.
  await page.getByRole("radio", { name: "Still inside" }).click();
  await card(page, name).getByRole("button", { name: "Check out" }).click();
  await expect(card(page, name)).toBeHidden();
  expect((await desk.visit(visit.id)).checkedOutAt).not.toBeNull();

  await page.getByRole("radio", { name: "All arrivals" }).click();
  // Those still inside can stand far down among all.
  await expect(card(page, name)).toBeVisible();
  await expect(page.getByRole("radio", { name: "All arrivals" })).toBeInViewport();
  await card(page, name).getByRole("button", { name: "Correct this visit" }).click();
  await page.getByRole("radio", { name: "Correct arrival time" }).click();
  // One minute is enough to tell the corrected time from the old one. It goes back through an ISO
  // string because `gymTime` parses its argument.
  const minuteBefore = gymTime(new Date(Date.parse(visit.arrivedAt) - 60_000).toISOString());
  await page.getByRole("textbox", { name: "Corrected time" }).fill(minuteBefore);
  await page.getByRole("textbox", { name: "Correction reason" }).fill("Came a minute before");
  await button(page, "Preview correction").click();
  await expect(page.getByText("Arrivals for the day stay the same.", { exact: true })).toBeVisible();

  // One failure only, so that the first save ends without a clear outcome and the retry gets
  // through.
  await trial.post("faults", { path: "attendanceVisits.correct", kind: "late-status", status: 503, times: 1 });
  await button(page, "Save correction").click();
  await expect(page.getByText(/^We could not confirm whether the correction was saved/).first()).toBeVisible();
  await button(page, "Retry save").click();
  await expect(card(page, name).getByText("Corrected.")).toBeVisible();
  // Exactly two calls must have gone out under one key: with no second call `others` would be
  // empty, and with a new key it would differ from `first`.
  const [first, ...others] = await sentKeys(trial, "attendanceVisits.correct");
  expect(others).toEqual([first]);
  // Counts the corrections of this visit alone, since other visits may have their own. Two would
  // mean that the retry was applied as a second correction.
  expect((await trial.get<{ visitId: string }[]>("records?kind=visitCorrections")).filter(({ visitId }) => visitId === visit.id)).toHaveLength(1);
  const corrected = await desk.visit(visit.id);
  expect(gymTime(corrected.arrivedAt)).toBe(minuteBefore);

  await button(page, "Previous day").click();
  // Only the start of the heading is matched, so the date that follows the count can be whatever
  // yesterday was.
  await expect(page.getByRole("heading", { name: new RegExp(`^${(await desk.arrivals(1)).length} on `) })).toBeVisible();
  await expect(page.getByText("Historical date. Automatic updates are off.")).toBeVisible();
});

test("whoever was checked in by mistake is in on no screen once the visit is invalidated, also without a network", async ({
  page,
  trial,
  context,
  request,
}) => {
  const { name, visit } = await aGuest(request, trial);
  // The desk is synced first, so that the phone has a copy of its own to show when the network is
  // cut at the end.
  const { gymId } = await openSyncedDesk(page, trial, "owner@tovrek.test");
  await page.goto(`/staff/live/members/${visit.memberId}?businessId=${gymId}`);
  // Shows that the member counts as inside beforehand; without it the later checks could pass for
  // somebody who never was.
  await expect(page.getByText("In the gym now")).toBeVisible();
  await expect(button(page, `Check out: ${name}`)).toBeInViewport();

  await page.goto("/staff/live/attendance");
  await page.getByRole("radio", { name: "Marine Drive" }).click();
  await showLog(page);
  await card(page, name).getByRole("button", { name: "Correct this visit" }).click();
  await page.getByRole("textbox", { name: "Correction reason" }).fill("Checked in the wrong member");
  await button(page, "Preview correction").click();
  await button(page, "Save correction").click();
  await expect(card(page, name)).toBeHidden();
  await openTab(page, "Today");
  await page.getByRole("radio", { name: "Marine Drive" }).click();
  await expect(page.getByText(/^Marine Drive · today · \d+ arrivals?$/)).toBeVisible();
  // A count of nought is awaited only after the branch's summary line is up, because a page still
  // loading would have no such button either.
  await expect(page.getByRole("button", { name: new RegExp(`^${name}, arrived`) })).toHaveCount(0);

  // Used twice, once with the server in reach and once from what the phone holds. The first line
  // waits for the member's state to be drawn, which gives the two checks for absence something to
  // stand on.
  const isNotIn = async () => {
    await expect(page.getByText("Not checked in")).toBeVisible();
    await expect(panel(page, "Recent visits")).not.toContainText("Open now");
    await expect(button(page, /^Check out/)).toHaveCount(0);
  };
  await page.goto(`/staff/live/members/${visit.memberId}?businessId=${gymId}`);
  await isNotIn();
  // The invalidated visit has to reach the phone before the network goes; otherwise the reload
  // below would show the older copy, with the member still inside.
  await waitForSync(page);
  // Cuts off the API calls alone. The page itself can still be loaded, which the reload needs.
  await context.route("**/api/**", (route) => route.abort());
  await page.reload();
  await expect(page.getByText("Offline. Every save below stays on this phone until online.")).toBeVisible();
  await isNotIn();
});

test("a visit that was missed while the network was away is found once on the server", async ({ page, trial, context }) => {
  const { gymId, desk } = await openDay(page, trial);
  // Those who came yesterday are left out, so that any visit of the chosen member found there
  // later is the one this test added.
  const came = new Set((await desk.arrivals(1)).map(({ memberId }) => memberId));
  const member = (await desk.members()).find(({ id, status }) => status === "active" && !came.has(id))!;
  await page.goto(`/staff/live/members/${member.id}?businessId=${gymId}`);
  await waitForSync(page);
  await button(page, "Record missed visit").click();
  // The network goes after the page has synced and the form has been asked for, so it is the
  // saving that has to do without it.
  await context.route("**/api/**", (request) => request.abort());
  const form = page.getByRole("dialog");
  await form.getByRole("radio", { name: "Marine Drive" }).click();
  await form.getByRole("radio", { name: "Yesterday" }).click();
  // Typed without a colon, as on a number pad; it has to be understood as 09:30.
  await form.getByRole("textbox", { name: "Attested arrival time, 24-hour HH:MM" }).fill("930");
  await form.getByRole("textbox", { name: "Reason for the missed visit" }).fill("The desk was busy");
  // As low as a phone's screen is above the keyboard.
  await page.setViewportSize({ width: 360, height: 360 });
  // The second click of the pair must not record a second visit; the list of one time further down
  // would show it.
  await form.getByRole("button", { name: "Record missed visit" }).dblclick();
  // It is also read out there.
  await expect(form.getByText("Saved on this phone · will send when online").first()).toBeInViewport();
  await form.getByRole("button", { name: "Close" }).click();

  await context.unroute("**/api/**");
  await button(page, "Sync now").click();
  await waitForSync(page);
  const added = (await desk.arrivals(1)).filter(({ memberId }) => memberId === member.id);
  // 09:30 at the gym is 04:00 UTC. The list must hold that one time, so this checks the reading of
  // "930", the day and the absence of a duplicate together.
  expect(added.map(({ arrivedAt }) => arrivedAt.slice(11, 16))).toEqual(["04:00"]);
  await page.goto("/staff/live/attendance");
  await page.getByRole("radio", { name: "Marine Drive" }).click();
  await button(page, "Previous day").click();
  // The set counts members while the heading counts visits, so the sum holds as long as nobody
  // came twice yesterday.
  await expect(page.getByRole("heading", { name: new RegExp(`^${came.size + 1} on `) })).toBeVisible();
});

test("a check-out that was under way when the page was closed is finished under its key", async ({ page, trial, request }) => {
  const { name, visit } = await aGuest(request, trial);
  const { desk } = await openDay(page, trial);
  const checkOut = /attendanceVisits\/checkOut/;
  let isHeld = true;
  // A handler that returns without continuing, answering or aborting leaves the request hanging.
  // Later requests pass once `isHeld` is false, as the same handler reads it anew each time.
  await page.route(checkOut, (route) => (isHeld ? undefined : route.continue()));
  // The wait begins before the click, or the request could be gone before anybody listens.
  const asked = page.waitForRequest(checkOut);
  await card(page, name).getByRole("button", { name: "Check out" }).click();
  const { requestKey } = (await asked).postDataJSON().json;
  // The reload comes while the call still hangs, so the page has to find the unfinished check-out
  // again from something that outlives it.
  await page.reload();
  isHeld = false;
  await page.getByRole("radio", { name: "Marine Drive" }).click();
  await showLog(page);
  await card(page, name).getByRole("button", { name: "Retry same check-out" }).click();
  await expect(card(page, name).getByText(/^Out /)).toBeVisible();
  expect((await desk.visit(visit.id)).checkedOutAt).toBeTruthy();
  // One key in all, and the one read off the hanging request: the retry neither minted another nor
  // went out twice.
  expect(await sentKeys(trial, "attendanceVisits.checkOut")).toEqual([requestKey]);
});

test("a check-out whose answer was lost waits on this phone, also after its row was out of sight, and is sent again", async ({ page, trial, request }) => {
  const { name, visit } = await aGuest(request, trial);
  await openSyncedDesk(page, trial, "owner@tovrek.test");
  const { desk } = await openDay(page, trial);
  await trial.post("faults", { path: "attendanceVisits.checkOut", kind: "lost-answer", times: 1 });
  // With the day's list failing as well, the page cannot learn from a fresh list that the
  // check-out went through, and has to keep it as waiting.
  await trial.post("faults", { path: "attendanceVisits.dayList", kind: "status", status: 503, times: 20 });
  await card(page, name).getByRole("button", { name: "Check out" }).click();
  await expect(card(page, name).getByText("Saved on this phone · will send when online")).toBeVisible();
  await trial.post("faults", {});
  await openTab(page, "Today");
  await button(page, "Sync now").click();
  await waitForSync(page);
  const { checkedOutAt } = await desk.visit(visit.id);
  expect(checkedOutAt).not.toBeNull();
  // How often it was sent is left open; what matters is that a single key was used throughout.
  expect(new Set(await sentKeys(trial, "attendanceVisits.checkOut")).size).toBe(1);
  await openTab(page, "Attendance");
  await showLog(page);
  await expect(card(page, name).getByText(/^Out /)).toBeVisible();
});

for (const colorScheme of ["light", "dark"] as const) {
  test(`the day meets the accessibility rules in ${colorScheme}`, async ({ page, trial }) => {
    await page.emulateMedia({ colorScheme });
    await openDay(page, trial);
    // Both lists are compared in one go, so a failure shows the findings and the small controls
    // together.
    expect([await seriousFindings(page), await smallControls(page)]).toEqual([[], []]);
    await button(page, /^Correct this visit: /)
      .first()
      .click();
    // It is a dialog once it has come in.
    await expect(page.getByRole("dialog")).toBeVisible();
    expect([await seriousFindings(page), await smallControls(page)]).toEqual([[], []]);
  });
}
