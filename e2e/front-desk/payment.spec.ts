/*
 * Journeys of a payment report from the desk's form to the gym's books, through double taps,
 * refusals, lost answers, lost networks and an ended session. Most of them fill the same form with
 * the same amount, make one call fail in a chosen way, and then compare what the screen says with
 * what the server holds. The request key ties the tries of one report together: an unclear outcome
 * is tried again under the same key, while a clear refusal leads to a new one. Cash without an
 * answer waits on the phone and is sent from there; other methods stay in the form for a retry by
 * hand.
 */
import type { Page } from "@playwright/test";
import { button } from "../controls";
import { expect, type Trial, test } from "../journey";
import { openNewMember } from "../members/open-member";
import { cutOffTexts, enlargeText, seriousFindings, smallControls } from "../page-checks";
import { sentCalls } from "../sent-calls";
import { signIn } from "../sign-in";
import { askForCode, codeFor, enterCode } from "../start/sign-in-by-hand";
import { anActiveMember, openSyncedDesk } from "./desk";

/**
 * Typed with one decimal, shown as ₹4,321.50 and stored as 432150, which is 4321.5 times 100. The
 * three forms must change together.
 */
const RUPEES = "4321.5";
/**
 * Stands for an unclear outcome; a clear refusal leaves the plain form in place instead.
 */
const retryPanel = (page: Page) => page.getByRole("region", { name: "Payment report not confirmed as saved" });

/**
 * Stops at the desk's home, before any form, for a journey that has to open the form without a
 * network. The synced text must come first, as the form then finds its members in the phone's
 * copy.
 */
async function openSyncedGym(page: Page, trial: Trial): Promise<void> {
  await signIn(page, trial, "reception@tovrek.test");
  await page.goto("/staff/live");
  await expect(page.getByText(/^Last synced/)).toBeVisible();
  // The code of the desk's screens follows the gym's copy.
  await page.waitForLoadState("networkidle");
}

/**
 * Waits for the button of the form, so that a fault posted next meets the report and not the
 * opening.
 */
async function openForm(page: Page, trial: Trial): Promise<void> {
  await openSyncedGym(page, trial);
  await button(page, "Payment").click();
  await expect(button(page, "Record pending report")).toBeVisible();
}

/**
 * Needs an open form and a member numbered 0004. The search runs on Enter, and the end of the
 * label picks the member by number, whatever the name is. The method is matched exactly, so that a
 * longer label with the same word is not taken for it.
 */
async function fillForm(page: Page, method = "Cash"): Promise<void> {
  await page.getByLabel("Search members on roll by name or number").fill("0004");
  await page.keyboard.press("Enter");
  await page.getByRole("radio", { name: / · 0004$/ }).click();
  await page.getByRole("radio", { name: "Marine Drive" }).click();
  await page.getByLabel("Reported amount in INR").fill(RUPEES);
  await page.getByRole("radio", { name: method, exact: true }).click();
}

/** The requests and the records of the one report that a journey makes. */
async function booked(trial: Trial) {
  const reports = await trial.get<{ amountMinor: number; method: string }[]>("records?kind=paymentReports");
  const keys = (await sentCalls(trial, "membershipPayments.report")).map(({ requestKey }) => requestKey);
  // Three counts tell the cases apart. A report tried twice gives 2 requests, 1 key and 1 report;
  // a refused one that is entered anew gives 2 requests, 2 keys and 1 report. Reports are picked
  // by amount, so payments of other sums in the gym don't disturb the count.
  return { requests: keys.length, keys: new Set(keys).size, reports: reports.filter(({ amountMinor }) => amountMinor === 432_150).length };
}

test("a report is recorded once, also by a double tap, and names its amount and branch at the button", async ({ page, trial }) => {
  await openForm(page, trial);
  // Pressed while the form is empty: the missing branch is named, and the focus goes to the member
  // search.
  await button(page, "Record pending report").click();
  await expect(page.getByText("Choose the branch that received the money.")).toBeVisible();
  await expect(page.getByLabel("Search members on roll by name or number")).toBeFocused();
  await fillForm(page);
  await expect(page.getByText("₹4,321.50")).toBeInViewport();
  // Both clicks land on the same button, and the single request below shows that the second one
  // sent nothing.
  await button(page, "Record pending report").dblclick();
  await expect(page.getByRole("region", { name: "Recorded", exact: true })).toBeVisible();
  await expect(page.getByText(/^PAY-/)).toBeVisible();
  expect(await booked(trial)).toEqual({ requests: 1, keys: 1, reports: 1 });
});

test("a copied time or reference that is too long is refused as it stands, not cut to another one", async ({ page, trial }) => {
  await openForm(page, trial);
  await fillForm(page);
  // Each value is wrong in a way that cutting would hide. "09:30 pm" cut to five characters is a
  // valid time in the morning. The reference has 5 times 27 plus 8, that is 143 characters, and a
  // cut at 128 would drop the number at its end.
  for (const [field, copied] of [
    ["Date the money was sent, optional", "2026-11-19"],
    ["Time the money was sent, optional", "09:30 pm"],
    ["Member or bank reference, optional", `${"Your account was credited. ".repeat(5)}UTR 4711`],
  ] as const) {
    await page.getByLabel(field).focus();
    // The text goes in at once, as a paste does, without a key press for each character. The value
    // is then read back whole, which a limit on the field would prevent.
    await page.keyboard.insertText(copied);
    await expect(page.getByLabel(field)).toHaveValue(copied);
  }
  await button(page, "Record pending report").click();
  await expect(page.getByText("Enter a valid date and time as YYYY-MM-DD HH:MM, or leave it blank.")).toBeVisible();
  await expect(page.getByText("The reference can be up to 128 characters.")).toBeVisible();
  expect(await booked(trial)).toMatchObject({ requests: 0 });
});

test("a member's record opens the form for that member, and the next report is for the same one, unless somebody else is typed", async ({ page, trial }) => {
  const { gymId } = await openSyncedDesk(page, trial);
  const { id, displayName, memberNumber } = await anActiveMember(trial);
  await page.goto(`/staff/live/members/${id}?businessId=${gymId}`);
  await button(page, "Payment").click();
  // Name and number together, matched exactly, stand for the member whom the form has chosen.
  const selected = page.getByText(`${displayName} (${memberNumber})`, { exact: true });
  await expect(selected).toBeVisible();
  await page.getByRole("radio", { name: "Marine Drive" }).click();
  await page.getByLabel("Reported amount in INR").fill(RUPEES);
  await button(page, "Record pending report").click();
  // The new form keeps the member and drops the amount, so the same sum can't be sent again by a
  // mere press.
  await button(page, "Record another").click();
  await expect(selected).toBeVisible();
  await expect(page.getByLabel("Reported amount in INR")).toHaveValue("");

  const search = page.getByLabel("Search members on roll by name or number");
  const choiceIsAsked = page.getByText("Search for and choose a member on roll.");
  // Branch and amount are filled in again, which leaves the member as the one thing that can stop
  // the report.
  await page.getByRole("radio", { name: "Marine Drive" }).click();
  await page.getByLabel("Reported amount in INR").fill(RUPEES);
  await search.fill("Nobody of this name");
  await page.keyboard.press("Enter");
  const nobodyMatches = page.getByText("No members on roll match.");
  await expect(nobodyMatches).toBeVisible();
  // Typing alone, without Enter, must take away the message about the earlier search.
  await search.fill("0004");
  await expect(nobodyMatches).toBeHidden();
  // A number stands in the search but nobody was picked. The form has to ask for a choice and not
  // fall back on the member from before, who would get somebody else's money.
  await button(page, "Record pending report").click();
  await expect(choiceIsAsked).toBeInViewport();
  await expect(selected).toBeHidden();
  // An empty search means that nobody else is wanted, so the earlier member counts again.
  await search.fill("");
  await expect(choiceIsAsked).toBeHidden();
  await expect(selected).toBeVisible();
  // Still the one request of the first report: the press without a chosen member sent nothing.
  expect((await booked(trial)).requests).toBe(1);
  await button(page, "Record pending report").click();
  await expect(page.getByRole("region", { name: "Recorded", exact: true })).toContainText(displayName);
});

test("a payment that the member's record can't read at once comes there by itself, and until then staff read that it is recorded", async ({ page, trial }) => {
  const { memberId, call, open } = await openNewMember(page, trial);
  const [branch] = await trial.get<{ id: string }[]>("records?kind=branches");
  const earlier = { memberId, receivingBranchId: branch!.id, currency: "INR", method: "upi", reportedMoneyAt: null, reportedExternalReference: null };
  // Made by a call and not through the form, so that the record already shows a payment when it
  // opens: 10,000 in minor units is ₹100.
  await call("membershipPayments.report", { ...earlier, amountMinor: 10_000, requestKey: "journey-earlier" });
  await open();
  await expect(button(page, "Pending payment of ₹100")).toBeVisible();
  await button(page, "Payment").click();
  await page.getByRole("radio", { name: "Marine Drive" }).click();
  await page.getByLabel("Reported amount in INR").fill("200");
  await button(page, "Record pending report").click();
  await expect(page.getByRole("region", { name: "Recorded", exact: true })).toBeVisible();

  // Set after the new report is recorded and before the way back, so that just the record's next
  // reading fails. The ₹100 from the earlier reading has to stay on the screen beside the notice.
  await trial.post("faults", { path: "membershipPayments.memberHistory", kind: "status", status: 500, times: 1000 });
  await page.goBack();
  const isRecorded = page.getByText("What was saved is recorded, even if it doesn't show here yet.");
  await expect(isRecorded).toBeInViewport();
  await expect(button(page, "Pending payment of ₹100")).toBeVisible();
  // Nothing is pressed or loaded anew after this; the ₹200 must come by the page's own next try,
  // and the notice must go with it.
  await trial.post("faults");
  await expect(button(page, "Pending payment of ₹200")).toBeVisible();
  await expect(isRecorded).toBeHidden();
});

test("a member who cannot be loaded is named by the form that was opened for them", async ({ page, trial }) => {
  const { gymId } = await openSyncedDesk(page, trial);
  const { id, displayName, memberNumber } = await anActiveMember(trial);
  await page.goto(`/staff/live/members/${id}?businessId=${gymId}`);
  await expect(button(page, "Payment")).toBeVisible();
  // Reads of the record that are still under way would use up the two faults that are meant for
  // the form.
  await page.waitForLoadState("networkidle");
  await trial.post("faults", { path: "members.get", kind: "status", status: 500, times: 2 });
  await button(page, "Payment").click();
  // The form can name the member although its own read failed, and it offers the search in place
  // of a dead end.
  await expect(page.getByText(`“${displayName} · #${memberNumber}” could not be confirmed. Search for the member below instead.`)).toBeVisible();
});

test("cash reported without a network waits on the phone, also across a restart, and is sent once when the network returns, with the time at which it was paid", async ({
  page,
  trial,
  context,
}) => {
  await openSyncedGym(page, trial);
  // The start page is loaded without a network further down, which works only once a service
  // worker is active.
  await page.evaluate(() => navigator.serviceWorker.ready);
  await context.setOffline(true);
  await button(page, "Payment").click();
  // UPI can't be chosen without a network, which is why this journey pays in cash.
  await expect(page.getByRole("radio", { name: "UPI" })).toBeDisabled();
  await fillForm(page);
  await button(page, "Record pending report").click();
  await expect(page.getByText("Saved on this phone · will send when online. Cash stays pending until confirmed online in Payments.")).toBeVisible();
  // A full load drops all that the page held in memory, so the waiting report can be counted only
  // from what the phone has stored.
  await page.goto("/");
  await expect(page.getByText(/1 to send/)).toBeVisible();
  expect((await booked(trial)).reports).toBe(0);
  // Taken just before the network returns. A time of payment below it was set when the cash was
  // entered; one set on sending would be later.
  const sentFrom = Date.now();
  await context.setOffline(false);
  // Polled, as the phone sends by itself and nothing is pressed.
  await expect.poll(() => booked(trial)).toEqual({ requests: 1, keys: 1, reports: 1 });
  const reports = await trial.get<{ amountMinor: number; reportedMoneyAt: string }[]>("records?kind=paymentReports");
  expect(Date.parse(reports.find(({ amountMinor }) => amountMinor === 432_150)!.reportedMoneyAt)).toBeLessThan(sentFrom);
});

test("cash that the server refuses later shows the reason and what helps, and counts once when it is sent again", async ({ page, trial }) => {
  await openForm(page, trial);
  // The network goes while the form is open: this phone's copy knows the member.
  await trial.post("faults", { path: "members.search", kind: "no-answer", times: 2 });
  await fillForm(page);
  await trial.post("faults", { path: "membershipPayments.report", kind: "no-answer", times: 1 });
  // The first try gets no answer and puts the cash on the phone, the second is refused with this
  // reason, and the retry by hand meets no fault any more.
  await trial.post("faults", { path: "membershipPayments.report", kind: "status", status: 409, error: "This member is archived.", times: 1 });
  await button(page, "Record pending report").click();
  await expect(page.getByRole("region", { name: "Saved on this phone", exact: true })).toBeVisible();
  await button(page, "Back to live staff home").click();
  await page.getByRole("button", { name: /need attention/ }).click();
  await expect(page.getByText("This member is archived.", { exact: true })).toBeVisible();
  await expect(page.getByText("Retry after the member is restored, or discard.")).toBeVisible();
  // The day's follow-ups come above the card and move it.
  await expect(page.getByRole("main").getByText(/^\d+ items?$/)).toBeVisible();
  await button(page, "Retry same save").click();
  await expect(page.getByText("All clear", { exact: true })).toBeVisible();
  // The number of requests is left open here; what counts is that all tries carried one key and
  // made one report.
  expect(await booked(trial)).toMatchObject({ keys: 1, reports: 1 });
});

test("money whose answer was lost is in the books once: cash through the outbox, all else by a retry", async ({ page, trial }) => {
  await openForm(page, trial);
  await fillForm(page);
  // The report reaches the books and just its answer is lost, so sending it again must not add a
  // second one.
  await trial.post("faults", { path: "membershipPayments.report", kind: "lost-answer" });
  await button(page, "Record pending report").click();
  await expect(page.getByRole("region", { name: "Saved on this phone", exact: true })).toBeVisible();
  await button(page, "Back to live staff home").click();
  await page.getByRole("button", { name: "Sync now" }).click();
  // Two requests with one key: the one whose answer was lost, and the one from the phone.
  await expect.poll(() => booked(trial)).toEqual({ requests: 2, keys: 1, reports: 1 });

  await button(page, "Payment").click();
  // With any method but cash the same loss must end in the retry panel and not on the phone.
  await fillForm(page, "Bank transfer");
  await trial.post("faults", { path: "membershipPayments.report", kind: "lost-answer" });
  await button(page, "Record pending report").click();
  await expect(retryPanel(page)).toBeVisible();
  await button(page, "Retry same report").click();
  await expect(page.getByRole("region", { name: "Already recorded" })).toBeVisible();
  // The counts go on from the cash above: two more requests, one more key, one more report.
  expect(await booked(trial)).toEqual({ requests: 4, keys: 2, reports: 2 });
});

test("UPI without a network is held and can be sent as it was", async ({ page, trial, context }) => {
  await openForm(page, trial);
  await fillForm(page, "UPI");
  // The network goes after the form is filled, since UPI can't be chosen once it is gone.
  await context.setOffline(true);
  await button(page, "Record pending report").click();
  await expect(page.getByRole("alert").filter({ hasText: "UPI, card terminal and bank transfer need internet." })).toBeVisible();
  await context.setOffline(false);
  await button(page, "Retry same report").click();
  await expect(page.getByRole("region", { name: "Recorded", exact: true })).toBeVisible();
  // The press without a network doesn't show among the requests; the retry is the one that
  // arrived.
  expect(await booked(trial)).toEqual({ requests: 1, keys: 1, reports: 1 });
});

test("a payment that was under way when the application ended is offered again as one that may have been saved", async ({ page, trial, context }) => {
  await openForm(page, trial);
  await fillForm(page);
  await trial.post("faults", { path: "membershipPayments.report", kind: "delay", ms: 2000 });
  // The listener comes before the press, and the page may close only after the request has left.
  // Closed earlier, it would leave nothing under way.
  const asked = page.waitForRequest(/membershipPayments\/report/);
  await button(page, "Record pending report").click();
  await asked;
  // A page of the same context shares the phone's storage, which is where the next start finds the
  // report.
  const nextStart = await context.newPage();
  await page.close();
  // The server finishes its delayed work although the page is gone. Waiting for it makes sure that
  // the retry meets a report that is already in the books.
  await expect.poll(async () => (await booked(trial)).reports).toBe(1);
  await nextStart.goto("/staff/live");
  await button(nextStart, "Payment").click();
  await expect(retryPanel(nextStart)).toBeVisible();
  await button(nextStart, "Retry same report").click();
  await expect(nextStart.getByRole("region", { name: "Already recorded" })).toBeVisible();
  // One key over two pages: it was stored before the first page closed and used again by the
  // retry.
  expect(await booked(trial)).toEqual({ requests: 2, keys: 1, reports: 1 });
});

test("cash that finds the session ended is told after the sign-in as not saved, with all that is to be entered again", async ({ page, trial }) => {
  await openForm(page, trial);
  await fillForm(page);
  // The session ends after the form is filled, so the press of the button is what finds out.
  await page.context().clearCookies();
  await button(page, "Record pending report").click();
  await askForCode(page, "reception@tovrek.test");
  await enterCode(page, await codeFor(trial, "reception@tovrek.test"));
  // After the sign-in the form's values are gone, so the message itself must carry member, amount,
  // method and branch for the second entry.
  await expect(page.getByRole("alertdialog")).toContainText(/0004\): This was not saved, .* Enter it again\.\s+₹4,321\.50 · Cash · Marine Drive/);
  expect(await booked(trial)).toMatchObject({ reports: 0 });
});

test("a refusal keeps what was typed, with its reason in view, and the next report is a new one", async ({ page, trial }) => {
  await openForm(page, trial);
  await fillForm(page);
  // Without a number of times the fault is met once here, and the second press goes through.
  await trial.post("faults", { path: "membershipPayments.report", kind: "status", status: 409, error: "member is archived" });
  await button(page, "Record pending report").click();
  // The application's own words come first, and the server's reason stands at the end.
  await expect(page.getByText(/^This member is archived.* member is archived$/)).toBeInViewport();
  await expect(page.getByLabel("Reported amount in INR")).toHaveValue(RUPEES);
  await button(page, "Record pending report").click();
  await expect(page.getByRole("region", { name: "Recorded", exact: true })).toBeVisible();
  // The refusal settled the first key, so the second press is a report of its own with a new key.
  expect(await booked(trial)).toEqual({ requests: 2, keys: 2, reports: 1 });
});

test("nobody leaves an unclear report unasked, and it needs attention until it is settled", async ({ page, trial }) => {
  await openForm(page, trial);
  await fillForm(page);
  // Unlike the 409 above, a 503 leaves open whether the money was booked, so the report is kept
  // for a retry.
  await trial.post("faults", { path: "membershipPayments.report", kind: "status", status: 503 });
  await button(page, "Record pending report").click();
  await expect(retryPanel(page)).toBeVisible();
  await expect(page.getByText(/^The server could not finish this request\./)).toBeVisible();
  const prompt = page.getByText("Leave with an unconfirmed payment?");
  // The browser's way back and the page's own button are separate paths, and both have to ask
  // before they leave.
  for (const leave of [() => page.evaluate(() => history.back()), () => button(page, "Back to live staff home").click()]) {
    await leave();
    await expect(prompt).toBeInViewport();
    await button(page, "Keep editing").click();
    await expect(prompt).toBeHidden();
  }
  const closing = page.waitForEvent("dialog");
  // Not awaited, because the browser now puts its question; the listener above has to be there
  // before it.
  void page.close({ runBeforeUnload: true });
  const dialog = await closing;
  expect(dialog.type()).toBe("beforeunload");
  // Dismissing keeps the page open, and the rest of the journey needs it.
  await dialog.dismiss();

  await page.evaluate(() => history.back());
  await button(page, "Leave and keep it").click();
  await expect(page).toHaveURL("/staff/live");
  await page.getByRole("button", { name: /need attention/ }).click();
  await expect(page.getByRole("region", { name: "Unconfirmed payment" })).toContainText("₹4,321.50");
  await button(page, "Open payment report").click();
  await expect(retryPanel(page)).toBeVisible();
  // A new payment has to wait until the unclear one is settled, or the same money could be entered
  // twice.
  await expect(button(page, "Start a new payment")).toBeDisabled();
  await button(page, "Retry same report").click();
  await expect(page.getByRole("region", { name: "Recorded", exact: true })).toBeVisible();
  await page.evaluate(() => history.back());
  await expect(page.getByText("All clear", { exact: true })).toBeVisible();
  // The retry carries the key of the first try. That one had booked nothing, hence "Recorded" and
  // not "Already recorded".
  expect(await booked(trial)).toEqual({ requests: 2, keys: 1, reports: 1 });
});

for (const colorScheme of ["light", "dark"] as const) {
  test(`form and retry meet the accessibility rules in ${colorScheme}, also at twice the text size`, async ({ page, trial }) => {
    await page.emulateMedia({ colorScheme });
    await page.setViewportSize({ width: 320, height: 640 });
    await openForm(page, trial);
    // An empty form is sent first, so that its error messages are on the screen when it is
    // measured.
    await button(page, "Record pending report").click();
    expect([await seriousFindings(page), await smallControls(page)]).toEqual([[], []]);
    await fillForm(page);
    await trial.post("faults", { path: "membershipPayments.report", kind: "status", status: 503 });
    await button(page, "Record pending report").click();
    await expect(retryPanel(page)).toBeVisible();
    // Leaving brings up the question about the unconfirmed payment, which is measured together
    // with the retry panel.
    await button(page, "Back to live staff home").click();
    expect([await seriousFindings(page), await smallControls(page)]).toEqual([[], []]);
    // Enlarged last, as the two checks before it are meant for the normal text size.
    await enlargeText(page);
    expect(await cutOffTexts(page)).toEqual([]);
  });
}
