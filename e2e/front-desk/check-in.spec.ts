/*
 * Follows a live check-in from the choice of a member to the stored visit, and checks that a tap
 * counts once whether the answer comes, gets lost or is a refusal. openCheckIn prepares the form
 * up to the chosen branch and hands back a way to ask the server for the visits made since, so a
 * test can set its faults before it presses the button. Outcomes fall into three kinds: recorded
 * at once, saved on the phone to be sent later, or held open until staff settle the attempt. Tests
 * without a network first wait for the saved copy, and for the service worker where a page is
 * loaded offline.
 */
import type { Page } from "@playwright/test";
import { doubleTap, panel } from "../controls";
import { holdRequests } from "../hold-requests";
import { expect, type Trial, test } from "../journey";
import { openNewMember } from "../members/open-member";
import { openTab } from "../open-tab";
import { cutOffTexts, enlargeText, seriousFindings, smallControls } from "../page-checks";
import { sentCalls, settledCalls } from "../sent-calls";
import { signIn } from "../sign-in";
import { stretchWaits } from "../stretch-waits";
import { anActiveMember, newVisitsOf, openSyncedDesk, pressCheckIn, type StoredMember, searchMembers, waitForSync } from "./desk";

test.use({ withinDay: true });

/**
 * Gives the button without pressing it, so that tests can click, double-click or just wait for it.
 * It stops matching while a visit is being sent, because the button then has another name.
 */
const record = (page: Page) => page.getByRole("button", { name: "Record live check-in" });

async function openCheckIn(page: Page, trial: Trial, email?: string) {
  const { gymId } = await openSyncedDesk(page, trial, email);
  const member = await anActiveMember(trial);
  // Taken before the form opens, so visits the member already had are left out. The result is a
  // function that asks the server again at each call, which is why it can be polled.
  const visits = await newVisitsOf(trial, member.id);
  await page.goto(`/staff/live/members/check-in/${member.id}?businessId=${gymId}`);
  await page.getByRole("radio", { name: "Marine Drive" }).click();
  return { gymId, member, visits };
}

async function backToToday(page: Page): Promise<void> {
  await openTab(page, "Today");
  // The page may show more than one button of this name; the last one is pressed.
  await page.getByRole("button", { name: "Sync now" }).last().click();
  await waitForSync(page);
}

test("a visit is recorded once, however often the button is tapped", async ({ page, trial }) => {
  const { visits } = await openCheckIn(page, trial);
  // Half a second of delay keeps the sending state on the page long enough to be seen, and leaves
  // time for the second tap to fall into it.
  await trial.post("faults", { path: "attendanceVisits.record", kind: "delay", ms: 500, times: 1 });
  await record(page).dblclick();
  await expect(page.getByRole("button", { name: "Recording live visit…" })).toBeVisible();
  await expect(page.getByText("Live check-in recorded", { exact: true })).toBeVisible();
  expect(await visits()).toHaveLength(1);
  await page.getByRole("button", { name: "Record another live visit" }).click();
  // The branch is not carried over to the next visit, so it has to be chosen again below.
  await expect(page.getByText("Choose a branch to record this visit.")).toBeVisible();

  await page.getByRole("radio", { name: "Marine Drive" }).click();
  // The answer is quicker than the second tap, which then meets what took the button's place.
  await doubleTap(page, record(page));
  // Had the second tap landed on this button, the form would be open again and the button gone.
  await page.getByRole("button", { name: "Record another live visit" }).click();
  // One visit from the double click and one from the double tap; more would mean that a second tap
  // had counted.
  expect(await visits()).toHaveLength(2);
});

for (const { rule, fault } of [
  { rule: "the answer was lost", fault: { kind: "lost-answer" } },
  { rule: "nothing reached the server", fault: { kind: "no-answer" } },
  { rule: "the server was out of order", fault: { kind: "status", status: 503 } },
]) {
  test(`a check-in waits on this phone and counts once when ${rule}`, async ({ page, trial }) => {
    const { visits } = await openCheckIn(page, trial);
    // Fails a single call, so the later sending of the saved check-in meets a working server.
    await trial.post("faults", { path: "attendanceVisits.record", times: 1, ...fault });
    await record(page).click();
    await expect(page.getByText("Saved on this phone", { exact: true })).toBeVisible();
    await page.getByRole("button", { name: "Back to member details" }).click();
    await expect(page.getByText("Open now")).toHaveCount(1);
    // Nobody presses "Sync now" here: the waiting check-in has to go out by itself. With a lost
    // answer the visit may already be stored, and the repeat must not add another.
    await expect.poll(visits).toHaveLength(1);
  });
}

test("a check-in from the saved copy outlives a restart without a network, and arrives once with the time of its tap", async ({ page, trial, context }) => {
  await openSyncedDesk(page, trial);
  const member = await anActiveMember(trial);
  const visits = await newVisitsOf(trial, member.id);
  await page.getByRole("button", { name: "Members", exact: true }).click();
  await expect(page.getByText(/saved on this phone/)).toBeVisible();
  // Must come before the network is cut, as the page is loaded twice without it further down.
  await filesKept(page);

  await context.setOffline(true);
  await searchMembers(page, member.memberNumber);
  // The commas on both sides make the whole number match: 0012 does not find a member with 10012.
  await page.getByRole("button", { name: new RegExp(`, ${member.memberNumber}, `) }).click();
  await pressCheckIn(page);
  await page.getByRole("radio", { name: "Marine Drive" }).click();
  // Noted just before the tap, to be compared with the arrival time that the server stores in the
  // end.
  const tappedAt = Date.now();
  await record(page).click();
  await expect(page.getByText("Saved on this phone", { exact: true })).toBeVisible();

  // By now the server's clock tells another time than the tap's.
  await page.waitForTimeout(3000);
  // A fresh load stands for the restart: the page must open from the kept files and find the
  // waiting check-in in storage.
  await page.goto("/");
  await expect(page.getByText(/1 to send/)).toBeVisible();
  // The test's own requests still reach the server while the browser is offline, so this shows
  // that nothing was sent.
  expect(await visits()).toEqual([]);

  await context.setOffline(false);
  await page.getByRole("button", { name: "Sync now" }).click();
  await expect(page.getByText(/1 to send/)).toBeHidden();
  // While it is being sent it no longer counts as waiting.
  await expect.poll(visits).toHaveLength(1);
  const [visit] = await visits();
  // The 3000 ms pause is longer than the 2000 ms allowed. A visit stamped when it was sent would
  // be at least 3000 ms off and fail; one stamped at the tap is off by a fraction of that.
  expect(Math.abs(Date.parse(visit!.arrivedAt) - tappedAt)).toBeLessThan(2000);
  // The visit must be in the saved copy before the network goes again, or the reloaded page might
  // not list it.
  await waitForSync(page);
  await context.setOffline(true);
  await page.reload();
  await page.getByRole("radio", { name: "Marine Drive" }).click();
  await expect(page.getByText(/· Offline copy$/)).toBeVisible();
  // A count of one also shows that the entry saved at the tap and the one from the server are not
  // listed side by side.
  await expect(page.getByRole("button", { name: new RegExp(`^${member.displayName}, .*arrived `) })).toHaveCount(1);
});

test("over a network that leads nowhere the check-in opens from the saved copy and waits on this phone, within seconds", async ({ page, trial, context }) => {
  const { gymId } = await openSyncedDesk(page, trial);
  const member = await anActiveMember(trial);
  const visits = await newVisitsOf(trial, member.id);
  // The handler neither answers nor aborts, so requests hang. The browser reports no failure, and
  // the application has to give up waiting on its own.
  await context.route("**/api/**", () => undefined);
  await page.goto(`/staff/live/members/check-in/${member.id}?businessId=${gymId}`);
  // This limit is what "within seconds" means here: the form must have turned to the saved copy
  // before 15 seconds are over.
  await page.getByRole("radio", { name: "Marine Drive" }).click({ timeout: 15_000 });
  await record(page).click();
  await expect(page.getByText("Saved on this phone", { exact: true })).toBeVisible();
  // Lets later requests through again, so that the sync in backToToday can bring the visit to the
  // server.
  await context.unroute("**/api/**");
  await backToToday(page);
  await expect.poll(visits).toHaveLength(1);
});

test("three taps lead from the typed search to the visit, the same without a network", async ({ page, trial, context }) => {
  const [gym] = (await trial.get<{ id: string; name: string }[]>("records?kind=gyms")).filter(({ name }) => name === "Hillside Yoga Room");
  const members = (await trial.get<(StoredMember & { gymId: string })[]>("records?kind=members")).filter(({ gymId }) => gymId === gym!.id);
  await signIn(page, trial, "both@tovrek.test");
  await page.goto(`/staff/live/members?businessId=${gym!.id}`);
  await expect(page.getByText(/saved on this phone/)).toBeVisible();
  // The second check-in is made offline and needs the whole copy, so the sync has to be finished
  // first.
  await waitForSync(page);
  // The three taps are the search result, the check-in button and the record button. Unlike the
  // other tests it picks no branch in between; having to do so would be a fourth tap.
  const checkIn = async ({ memberNumber }: StoredMember) => {
    await searchMembers(page, memberNumber);
    await page.getByRole("button", { name: new RegExp(`, ${memberNumber}, `) }).click();
    await pressCheckIn(page);
    await record(page).click();
  };
  // Two different members, so the offline round does not meet the visit that the first one has
  // just opened.
  const [first, second] = members.filter(({ status }) => status === "active");
  await checkIn(first!);
  await expect(page.getByText("Live check-in recorded", { exact: true })).toBeVisible();
  await page.getByRole("button", { name: "Back to member details" }).click();
  await page.getByRole("button", { name: "Back to members" }).click();
  await context.setOffline(true);
  await checkIn(second!);
  await expect(page.getByText("Saved on this phone", { exact: true })).toBeVisible();
});

test("a check-in asks for nothing but itself and a pull, until somebody leaves it", async ({ page, trial }) => {
  await openSyncedDesk(page, trial);
  await page.getByRole("radio", { name: "Marine Drive" }).click();
  const member = await anActiveMember(trial);
  await openTab(page, "Members");
  await searchMembers(page, member.memberNumber);
  await page.getByRole("button", { name: new RegExp(`, ${member.memberNumber}, `) }).click();
  await expect(page.getByRole("heading", { name: "Member record" })).toBeVisible();
  await waitForSync(page);
  await pressCheckIn(page);
  await page.getByRole("radio", { name: "Marine Drive" }).click();
  // Waits until earlier calls have settled and counts them, so that those of the sign-in, the
  // search and the opening of the form can be cut off.
  const before = (await settledCalls(trial)).length;
  const calls = (all: { path: string }[]) => all.slice(before).map(({ path }) => path);
  await record(page).click();
  await expect(page.getByText("Live check-in recorded", { exact: true })).toBeVisible();
  // Cuts once more, at the record call itself: of a pull, the record call and another pull, the
  // last two remain. A pull that was under way before the tap is thus not taken for the one that
  // follows it.
  const sinceRecord = (all: { path: string }[]) => calls(all).slice(calls(all).indexOf("attendanceVisits.record"));
  // The pull comes after the message on the page, so it is awaited here; the full list is read
  // only afterwards. There the Set folds repeated pulls into one, because their number is not
  // fixed.
  await expect.poll(async () => sinceRecord(await sentCalls(trial))).toContain("staffSync.pull");
  // The record pulls too when it opens, which on a busy machine may come as late.
  expect([...new Set(sinceRecord(await settledCalls(trial)))]).toEqual(["attendanceVisits.record", "staffSync.pull"]);
  await page.getByRole("button", { name: "Back to member details" }).click();
  await expect(page.getByText("Open now")).toHaveCount(1);
});

/** The browser holds the files with which the application opens without a network. */
async function filesKept(page: Page): Promise<void> {
  // The promise resolves once a service worker is active. If none is ever registered it stays
  // pending, and the test ends by its timeout.
  await page.evaluate(() => navigator.serviceWorker.ready);
}

test("the sign of a visit tells that a payment has become due while the form was open, also when the answer to that got lost twice", async ({
  page,
  trial,
}) => {
  const { gymId, memberId, call } = await openNewMember(page, trial);
  // Gives the new member a current period, so that they are covered and the payment is the only
  // thing that changes later.
  const { id: membershipPeriodId } = await call("membershipPeriods.create", { memberId, planKind: "monthly" });
  await page.goto(`/staff/live/members/check-in/${memberId}?businessId=${gymId}`);
  await page.getByRole("radio", { name: "Marine Drive" }).click();
  // An enabled button shows that the form has finished loading. The invoice must come after that,
  // or the form would already know of it.
  await expect(record(page)).toBeEnabled();
  await call("membershipInvoices.issue", { membershipPeriodId, requestKey: "journey-invoice" });
  // The first two questions about the entitlement fail and the third is answered, so the page has
  // to ask at least three times before it can tell of the payment.
  await trial.post("faults", { path: "accessGrants.entitlement", kind: "status", status: 500, times: 2 });
  await record(page).click();
  // The form was loaded before the invoice existed, so "Payment due" can only come from an answer
  // fetched later.
  await expect(panel(page, "Live check-in recorded")).toContainText("Payment due");
  await expect(panel(page, "Live check-in recorded")).toContainText("Covered by a current period");
});

test("a staff assignment that changed meanwhile leads to the same attempt with the new one", async ({ page, trial }) => {
  const { visits } = await openCheckIn(page, trial);
  // Ending the assignment and starting it again leaves the person with access, but the form still
  // holds the assignment from before.
  await trial.post("access", { email: "reception@tovrek.test", ended: true });
  await trial.post("access", { email: "reception@tovrek.test", ended: false });
  await record(page).click();
  // After the refusal the page tells that no visit exists under the attempt's key, which is what
  // allows the same attempt to be tried again without counting twice.
  await expect(page.getByText("No visit with this request key exists for this member.", { exact: false })).toBeVisible();
  await page.getByRole("button", { name: "Retry same saved check-in" }).click();
  await expect(page.getByText("Live check-in recorded", { exact: true })).toBeVisible();
  expect(await visits()).toHaveLength(1);
});

test("a check-in that waited while the staff assignment changed is not sent under the new one, and its card says why", async ({ page, trial }) => {
  const { visits } = await openCheckIn(page, trial);
  // Leaves the check-in waiting on the phone. The assignment may change only after that, since the
  // test is about an entry saved under the old one.
  await trial.post("faults", { path: "attendanceVisits.record", kind: "no-answer", times: 1 });
  await record(page).click();
  await expect(page.getByText("Saved on this phone", { exact: true })).toBeVisible();
  await trial.post("access", { email: "reception@tovrek.test", ended: true });
  await trial.post("access", { email: "reception@tovrek.test", ended: false });
  await openTab(page, "Today");
  await page.getByRole("button", { name: /Open Needs attention\.$/ }).click();
  await expect(page.getByText("Your staff role changed since this was saved. Discard it and record again if needed.")).toBeVisible();
  // The entry stays with its explanation, and the sync that met the new assignment has not turned
  // it into a visit.
  expect(await visits()).toEqual([]);
});

test("a role that may not record is told so with a network and without, and nothing waits to be sent", async ({ page, trial, context }) => {
  const { gymId } = await openSyncedDesk(page, trial, "trainer@tovrek.test");
  // The reload further down happens offline and needs the kept files.
  await filesKept(page);
  const { id } = await anActiveMember(trial);
  // The record comes from this phone, since the server refuses it: nothing would wait here to be sent.
  await page.goto(`/staff/live/members/${id}?businessId=${gymId}`);
  await expect(page.getByRole("region", { name: "Access approvals" })).toBeVisible();
  // This notice promises that entries are saved for later, which would mislead someone whose role
  // may not record.
  await expect(page.getByText(/^Offline copy\. Saves below stay on this phone/)).toBeHidden();
  const address = `/staff/live/members/check-in/${id}?businessId=${gymId}`;
  await page.goto(address);
  await expect(page.getByText("Only owner, admin and reception staff can record visits.")).toBeVisible();
  await context.setOffline(true);
  // Offline the form opens without the server's refusal, so the same rule has to be applied on the
  // phone when the button is pressed.
  await page.reload();
  await page.getByRole("radio", { name: "Marine Drive" }).click();
  await record(page).click();
  await expect(page.getByText("Permission required", { exact: true })).toBeVisible();
  await expect(page.getByText(/^Offline check-in needs the live check-in permission\./)).toBeVisible();
  // The attempt stays on the form to be settled and does not join the entries waiting to be sent.
  await expect(page.getByRole("button", { name: "Resolve saved check-in" })).toBeVisible();
});

test("a refused check-in says why and what to do next, and an attempt left open is settled first", async ({ page, trial }) => {
  const { visits } = await openCheckIn(page, trial);
  // Unlike a 503, which puts the check-in among the waiting ones, a 429 leaves the attempt on the
  // form for staff to repeat.
  await trial.post("faults", { path: "attendanceVisits.record", kind: "status", status: 429, times: 1 });
  await record(page).click();
  await expect(page.getByText("The server is rate limiting requests. Wait, then retry the same saved attempt.")).toBeVisible();
  // The reload clears the page's memory, so the retry button shows that the open attempt was
  // stored, and it must be offered before a new one can start.
  await page.reload();
  await page.getByRole("button", { name: "Retry same saved check-in" }).click();
  await expect(page.getByText("Live check-in recorded", { exact: true })).toBeVisible();
  expect(await visits()).toHaveLength(1);
});

test("a check-in that the server refuses once the next member is open is told by the name of the first", async ({ page, trial }) => {
  const { member, visits } = await openCheckIn(page, trial);
  // The condition excludes the first member, as the message has to be told apart by name.
  const next = await anActiveMember(trial, ({ id }) => id !== member.id);
  await trial.post("faults", { path: "attendanceVisits.record", kind: "status", status: 409, error: "staff assignment changed", times: 1 });
  // Holds the request back until letGo is called. The pattern has a slash where the fault's path
  // has a dot, because it is matched against the address.
  const letGo = await holdRequests(page, /attendanceVisits\/record$/);
  // After ten seconds without an answer the check-in would be kept on the phone.
  await page.evaluate(stretchWaits, 10_000);
  await record(page).click();
  await expect(page.getByRole("button", { name: "Recording live visit…" })).toBeVisible();
  await openTab(page, "Members");
  await searchMembers(page, next.memberNumber);
  await page.getByRole("button", { name: new RegExp(`, ${next.memberNumber}, `) }).click();
  await pressCheckIn(page);
  // Released only now that the second member's check-in is open, so that the refusal arrives on a
  // page which belongs to someone else.
  letGo();
  await expect(page.getByRole("alertdialog")).toContainText(`${member.displayName}: No visit`);
  await page.getByRole("alertdialog").getByRole("button", { name: "OK" }).click();
  // Closing the message leaves staff with the second member and does not take them back to the
  // first.
  await expect(page.getByRole("heading", { name: next.displayName })).toBeVisible();
  expect(await visits()).toEqual([]);
});

test("a check-in refused for good is forgotten, and a new one starts from fresh data", async ({ page, trial }) => {
  const { visits } = await openCheckIn(page, trial);
  await trial.post("faults", { path: "attendanceVisits.record", kind: "status", status: 400, times: 1 });
  await record(page).click();
  await expect(page.getByText(/^The server rejected this request without recording a visit\./)).toBeVisible();
  // After a 400 there is no attempt to repeat. Refreshing starts over, which is why the branch is
  // chosen again before the next press.
  await page.getByRole("button", { name: "Refresh member and branches" }).click();
  await page.getByRole("radio", { name: "Marine Drive" }).click();
  await record(page).click();
  await expect(page.getByText("Live check-in recorded", { exact: true })).toBeVisible();
  // The refused attempt left nothing behind, so the single visit is the one from the second press.
  expect(await visits()).toHaveLength(1);
});

for (const colorScheme of ["light", "dark"] as const) {
  test(`check-in meets the accessibility rules in ${colorScheme}, also at twice the text size`, async ({ page, trial }) => {
    await page.emulateMedia({ colorScheme });
    await page.setViewportSize({ width: 320, height: 640 });
    await openCheckIn(page, trial);
    expect([await seriousFindings(page), await smallControls(page)]).toEqual([[], []]);
    // The text stays enlarged from here on, so the refusal, the open attempt and the success are
    // checked at that size.
    await enlargeText(page);
    // A 429 is used because it leaves the attempt open and so brings up the view with the retry
    // button; the repeat then succeeds, as the fault lasts for one call.
    await trial.post("faults", { path: "attendanceVisits.record", kind: "status", status: 429, times: 1 });
    await record(page).click();
    await page.getByRole("button", { name: "Resolve saved check-in" }).click();
    await expect(page.getByRole("button", { name: "Retry same saved check-in" })).toBeVisible();
    expect([await cutOffTexts(page), await seriousFindings(page), await smallControls(page)]).toEqual([[], [], []]);
    await page.getByRole("button", { name: "Retry same saved check-in" }).click();
    // With large text on a small screen the result could lie out of sight, so being on the page is
    // not enough.
    await expect(page.getByText("Live check-in recorded", { exact: true })).toBeInViewport();
    expect([await cutOffTexts(page), await seriousFindings(page), await smallControls(page)]).toEqual([[], [], []]);
  });
}
