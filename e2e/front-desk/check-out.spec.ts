/*
 * Drives a member's record in a browser through checking in and checking out: with the API cut
 * off, after a lost answer, after a removed check-out, after a colleague's and for a visit of days
 * ago. Taps go through the page, while the visits read through `trial` settle what the server
 * holds. The tests that compare stored visits take their reader from `newVisitsOf` before the
 * first check-in, because it leaves out whatever exists at that moment. The last tests measure the
 * same record for accessibility.
 */
import type { Page } from "@playwright/test";
import { button, panel } from "../controls";
import { actAs, callsOf } from "../gym-calls";
import { expect, test } from "../journey";
import { readAgain } from "../members/open-member";
import { cutOffTexts, enlargeText, seriousFindings, smallControls } from "../page-checks";
import { sentKeys } from "../sent-calls";
import { anActiveMember, newVisitsOf, openSyncedDesk, pressCheckIn, waitForSync } from "./desk";

/**
 * Starts on the member's record and ends there again, so it can be called repeatedly. Either
 * confirmation will do, which lets it serve with a network and without one.
 */
async function checkIn(page: Page): Promise<void> {
  await pressCheckIn(page);
  await page.getByRole("radio", { name: "Marine Drive" }).click();
  await button(page, "Record live check-in").click();
  await expect(page.getByText(/^(Live check-in recorded|Saved on this phone)$/)).toBeVisible();
  await button(page, "Back to member details").click();
  // Before the way back has ended the browser refuses to reload.
  await expect(page).not.toHaveURL(/check-in/);
}

test("a visit that itself still waits on this phone is checked out, and arrives once with both times", async ({ page, trial, context }) => {
  const { gymId } = await openSyncedDesk(page, trial);
  const member = await anActiveMember(trial);
  const visits = await newVisitsOf(trial, member.id);
  await page.goto(`/staff/live/members/${member.id}?businessId=${gymId}`);
  await expect(page.getByRole("heading", { name: member.displayName })).toBeVisible();
  // Only addresses with /api/ in them are cut off, so the reload further down can still fetch the
  // page itself.
  await context.route("**/api/**", (request) => request.abort());
  await checkIn(page);
  await expect(page.getByText("Open now")).toBeVisible();
  await page.reload();
  // Marks a moment between check-in and check-out. The stored arrival must lie before it, which
  // fails if the visit gets the time of its sending instead of that of the tap.
  const arrivedAt = Date.now();
  await page.waitForTimeout(2000);
  await expect(button(page, /^Check out: /)).toBeInViewport();
  // Two clicks may make only one check-out: the check-in and one check-out give "2 to send" below,
  // a second check-out would give 3.
  await button(page, /^Check out: /).dblclick();
  // It is also read out, in a place of its own.
  await expect(page.locator("#root").getByText("Saved on this phone · will send when online", { exact: true })).toBeVisible();
  await expect(page.getByText(/2 to send/)).toBeVisible();
  await expect(page.getByText("Checked out · waits to be sent")).toHaveCount(2);
  await expect(button(page, /^Check out: /)).toBeHidden();
  // Whoever comes back meanwhile has one visit to be ended, and it is the new one.
  await checkIn(page);
  // The first check-in, its check-out and the new check-in make three.
  await expect(page.getByText(/3 to send/)).toBeVisible();
  await expect(panel(page, "Recent visits").getByText("Saved on this phone · will send when online", { exact: true })).toBeVisible();
  // Without the colon the pattern takes in every button whose name begins with "Check out", those
  // of the visit list too, and there may be just one.
  await expect(page.getByRole("button", { name: /^Check out/ })).toHaveCount(1);

  await context.unroute("**/api/**");
  await button(page, "Sync now").click();
  await waitForSync(page);
  await expect(page.getByText(/need attention/)).toBeHidden();
  const [visit, ...others] = (await visits()).toSorted((a, b) => (a.arrivedAt < b.arrivedAt ? -1 : 1));
  // An array given to toMatchObject must match in length as well, so exactly two visits have
  // arrived; a first visit stored twice would fail here.
  expect(others).toMatchObject([{ checkedOutAt: null }]);
  expect(Date.parse(visit!.arrivedAt)).toBeLessThan(arrivedAt);
  expect(visit!.checkedOutAt).not.toBeNull();
  await page.reload();
  await expect(page.getByText("Open now")).toHaveCount(1);
  await expect(page.getByText(/Checked out /).first()).toBeVisible();
});

test("a check-out counts once, also when its answer was lost, a removed one can be made again, and a colleague's is told", async ({ page, trial, request }) => {
  const { gymId } = await openSyncedDesk(page, trial);
  const member = await anActiveMember(trial);
  const visits = await newVisitsOf(trial, member.id);
  await page.goto(`/staff/live/members/${member.id}?businessId=${gymId}`);
  await checkIn(page);
  // The fault is set after the check-in and for a single call, so only the first check-out meets
  // it and a repeat gets through.
  await trial.post("faults", { path: "attendanceVisits.checkOut", kind: "lost-answer", times: 1 });
  await button(page, /^Check out: /).dblclick();
  // It may go out at once, with a cycle that was under way.
  await expect(async () => {
    // The short limits below end a failed round after a few seconds, so that the next one presses
    // the button again instead of waiting out a cycle that came too early.
    await button(page, "Sync now").click();
    await expect(page.getByText("Open now")).toBeHidden({ timeout: 2000 });
    // The server's own answer may end the visit on this screen before the cycle that takes the check-out along.
    await expect(page.getByText(/\d to send/)).toBeHidden({ timeout: 2000 });
  }).toPass();
  const [visit] = await visits();
  expect(visit!.checkedOutAt).not.toBeNull();
  // The call may have gone out several times, but under one key: two sendings of the same key give
  // a set of 1, a second check-out with a key of its own would give 2.
  expect(new Set(await sentKeys(trial, "attendanceVisits.checkOut")).size).toBe(1);
  await waitForSync(page);
  await expect(page.getByText(/\d to send|need attention/)).toBeHidden();

  await checkIn(page);
  await button(page, /^Check out: /).click();
  await expect(page.getByText("This visit is checked out.")).toBeVisible();
  // Two new visits exist by now. The reader does not sort, so this relies on the records coming in
  // the order they were made.
  const ended = (await visits()).at(-1)!;
  const owner = await actAs(request, trial, "owner@tovrek.test");
  const { assignmentId: expectedAssignmentId } = await owner("attendanceVisits.context");
  const correction = { reason: "Pressed by mistake", expectedRevisionId: null, expectedAssignmentId, requestKey: "journey-reopen" };
  await owner("attendanceVisits.correct", { kind: "checkout_remove", memberId: member.id, visitId: ended.id, ...correction });
  // The correction went through another request context, so this page has to read the record anew
  // before its button can come back.
  await readAgain(page);
  await button(page, /^Check out: /).click();
  await expect(page.getByText("This visit is checked out.")).toBeVisible();
  await checkIn(page);
  await expect(button(page, /^Check out: /)).toHaveCount(1);
  const open = (await visits()).find(({ checkedOutAt }) => !checkedOutAt)!;
  // Set up only now, so that the earlier check-outs pass unchanged.
  await page.route("**/attendanceVisits/checkOut", async (route) => {
    // The colleague's request is the same but for its key.
    const body = route
      .request()
      .postData()!
      .replace(/checkout-[0-9a-f-]+/, "checkout-of-a-colleague");
    // The copy's answer is awaited before the page's own request goes on, so that one finds the
    // visit already ended. In the other order the page would be first and the message below would
    // not come.
    await route.fetch({ postData: body });
    await route.continue();
  });
  await button(page, /^Check out: /).click();
  await expect(page.getByText("This visit was already checked out. Its check-out time is shown in the visit list.")).toBeVisible();
  expect((await visits()).find(({ id }) => id === open.id)!.checkedOutAt).not.toBeNull();
});

test("a visit that was never checked out days ago is ended in the list alone", async ({ page, trial }) => {
  const { gymId } = await openSyncedDesk(page, trial);
  const call = callsOf(page.request, trial, gymId);
  const { id: memberId, displayName } = await anActiveMember(trial);
  const branches = await trial.get<{ id: string; name: string }[]>("records?kind=branches");
  const branchId = branches.find(({ name }) => name === "Marine Drive")!.id;
  // The clock goes back 15 days before the visit is recorded and is given up before the page
  // opens, so the visit is old when the record shows it.
  await trial.post("clock", { now: new Date(Date.now() - 15 * 86_400_000).toISOString() });
  const { assignmentId: expectedAssignmentId } = await call("attendanceVisits.context");
  await call("attendanceVisits.record", { memberId, branchId, expectedAssignmentId, requestKey: "journey-forgotten" });
  await trial.post("clock", { now: null });
  await page.goto(`/staff/live/members/${memberId}?businessId=${gymId}`);
  await expect(page.getByRole("heading", { name: displayName })).toBeVisible();
  // Being in the page is enough here, as the list may lie further down than the screen reaches;
  // the large button with the colon must not be in view.
  await expect(panel(page, "Recent visits").getByRole("button", { name: "Check out" })).toBeAttached();
  await expect(button(page, /^Check out: /)).not.toBeInViewport();
});

for (const colorScheme of ["light", "dark"] as const) {
  test(`the record meets the accessibility rules in ${colorScheme}, also at twice the text size`, async ({ page, trial }) => {
    await page.emulateMedia({ colorScheme });
    await page.setViewportSize({ width: 320, height: 640 });
    const { gymId } = await openSyncedDesk(page, trial);
    const { id } = await anActiveMember(trial);
    await page.goto(`/staff/live/members/${id}?businessId=${gymId}`);
    await checkIn(page);
    await expect(button(page, /^Check out: /)).toBeVisible();
    // Both buttons are awaited so that the finished record is measured, not one still loading.
    await expect(page.getByRole("button", { name: /^(Add|Retake) photo$/ })).toBeVisible();
    expect([await seriousFindings(page), await smallControls(page)]).toEqual([[], []]);
    await enlargeText(page);
    expect(await cutOffTexts(page)).toEqual([]);
  });
}
