/*
 * Follows a member's record in the staff application through periods, invoices, payments, visits
 * and access by role. The tests act through the page as staff would, and use the server's trial
 * controls to cut answers, set the clock and read what was really stored. Most of the risk lies
 * where page and server may disagree, so a message on the page is usually awaited first and the
 * stored records are counted after it. The trial fixture resets the server before each test, which
 * is why exact counts can be expected.
 */
import type { Page } from "@playwright/test";
import { button, panel } from "../controls";
import { aDebtor } from "../finance/receivables";
import { holdRequests } from "../hold-requests";
import { expect, type Trial, test } from "../journey";
import { sentCalls } from "../sent-calls";
import { signIn } from "../sign-in";
import { openNewMember, readAgain, signInToGym } from "./open-member";

type Stored = { id: string; memberId: string; startDate: string; lastValidDate: string };
/**
 * The period's id is what the request key of an invoice is built from. The exception reason is the
 * one given for billing a period that has already ended.
 */
type Invoice = Stored & { membershipPeriodId: string; invoiceReference: string; status: string; endedPeriodExceptionReason: string | null };

/**
 * Fetches all records of a kind and keeps the member's own, in the server's order, which some
 * tests rely on. It reads once and does not poll, so wait for the page to confirm an action before
 * counting its records.
 */
const storedOf = async <Kind extends Stored>(trial: Trial, kind: string, memberId: string) =>
  (await trial.get<Kind[]>(`records?kind=${kind}`)).filter((record) => record.memberId === memberId);

/**
 * Expects the dates to have been checked already. The button that opens the confirmation and the
 * one that gives it bear the same name, so the second is looked for inside the alert dialog.
 */
async function recordPeriod(page: Page): Promise<void> {
  await button(page, "Record period").click();
  await page.getByRole("alertdialog").getByRole("button", { name: "Record period" }).click();
}

test("a member whose renewal got no answer is seen to be renewed, once", async ({ page, trial }) => {
  const { memberId, call, open } = await openNewMember(page, trial);
  // This period from early 2025 is over, so entry stays refused until the renewal. It also counts
  // as the first of the two periods expected at the end.
  await call("membershipPeriods.create", { memberId, planKind: "monthly", startDate: "2025-02-01", reason: "Came with a colleague" });
  await open();
  await expect(page.getByText("Entry not allowed")).toBeVisible();
  await button(page, "Issue membership period").click();
  await button(page, "Check dates").click();
  await expect(page.getByText(/^Preview: starts .* Suggested start\.$/)).toBeVisible();
  await trial.post("faults", { path: "membershipPeriods.create", kind: "lost-answer", times: 1 });
  await recordPeriod(page);
  await expect(page.getByText("Membership period recorded.")).toBeVisible();
  await expect(page.getByText("Entry allowed now")).toBeVisible();
  // The old period and one renewal make 2. Had the page answered the lost reply by recording the
  // renewal again, there would be 3.
  expect(await storedOf(trial, "membershipPeriods", memberId)).toHaveLength(2);
});

test("a renewal that landed late, and stands in the record since, does not pass for the next one", async ({ page, trial }) => {
  const { memberId, call } = await openNewMember(page, trial);
  await button(page, "Issue membership period").click();
  await button(page, "Check dates").click();
  await trial.post("faults", { path: "membershipPeriods.create", kind: "no-answer", times: 1 });
  await recordPeriod(page);
  await expect(page.getByText(/^Tovrek could not be reached/)).toBeInViewport({ ratio: 1 });
  // Plays the part of the late landing: the request from the page stored nothing, and this call
  // puts a period on the server behind the page's back.
  await call("membershipPeriods.create", { memberId, planKind: "quarterly" });
  await button(page, "Close").click();
  await readAgain(page);
  await expect(panel(page, "Membership periods").getByText("Current", { exact: true })).toBeVisible();

  await button(page, "Issue membership period").click();
  await button(page, "Check dates").click();
  await expect(page.getByText(/^Preview: starts .*, status Scheduled\. Suggested start\.$/)).toBeVisible();
  await recordPeriod(page);
  await expect(page.getByText("Membership period recorded.")).toBeVisible();
  // The late period and the one just recorded make 2. If the page took the late one for the
  // outcome of its new request, it would report success with 1 stored.
  expect(await storedOf(trial, "membershipPeriods", memberId)).toHaveLength(2);
});

test("an invoice of unknown outcome is asked for again by the same request, and only on a fresh list", async ({ page, trial }) => {
  const { memberId, call, open } = await openNewMember(page, trial);
  await call("membershipPeriods.create", { memberId, planKind: "monthly" });
  for (const startDate of ["2025-02-01", "2025-04-01", "2025-06-01"]) {
    await call("membershipPeriods.create", { memberId, planKind: "monthly", startDate, reason: "Found in the book" });
  }
  await open();
  // The locator is resolved anew at each use. Once a period has its invoice its button goes, and
  // the first button would then belong to another period, so this is used only until the list has
  // been read again.
  const issue = button(page, "Issue invoice").first();
  const fail = (path: string, kind: string, times = 1) => trial.post("faults", { path, kind, times });
  await fail("membershipInvoices.issue", "no-answer");
  // The fault is set for one request. If the double press sent two, the second would get through
  // and leave an invoice, which the empty list below rules out.
  await issue.dblclick();
  await expect(page.getByText(/Retrying this intent uses the same request key\.$/)).toBeInViewport({ ratio: 1 });
  expect(await storedOf(trial, "invoices", memberId)).toEqual([]);

  await fail("membershipInvoices.issue", "lost-answer");
  // Whichever read asks for them, and however often.
  await fail("membershipInvoices.list", "no-answer", 1000);
  await issue.click();
  await expect(page.getByText(/^Invoice status could not be confirmed\./)).toBeVisible();
  await expect(issue).toBeDisabled();
  // Sent without a fault, this clears those still set; otherwise the list would go on failing and
  // the button would stay disabled.
  await trial.post("faults");
  await readAgain(page);
  const [invoice, ...others] = await storedOf<Invoice>(trial, "invoices", memberId);
  await expect(page.getByText(`${invoice!.invoiceReference} · Active`)).toBeVisible();
  await expect(page.getByText(/^Invoice status/)).toBeHidden();
  // Four periods were made, one current and three from 2025, and one of them now has its invoice,
  // so 3 buttons are left.
  await expect(button(page, "Issue invoice")).toHaveCount(3);
  expect(others).toEqual([]);
  const keys = (await sentCalls(trial, "membershipInvoices.issue")).map(({ requestKey }) => requestKey);
  // The set folds repeated keys into one, so a single request with a different key would make it
  // larger and fail. Sharing a key is what lets the server see a retry as the same intent and
  // store one invoice.
  expect(new Set(keys)).toEqual(new Set([`membership-invoice:${invoice!.membershipPeriodId}`]));
});

test("an invoice that was issued is said to be, though no list can be read after it", async ({ page, trial }) => {
  const { memberId, call, open } = await openNewMember(page, trial);
  await call("membershipPeriods.create", { memberId, planKind: "monthly" });
  await open();
  await expect(button(page, "Issue invoice")).toBeEnabled();
  // Set after the button is enabled, because the button stays disabled while the invoice list
  // cannot be read. From here the issue itself is answered and the reading of the list fails.
  await trial.post("faults", { path: "membershipInvoices.list", kind: "no-answer", times: 1000 });
  await button(page, "Issue invoice").click();
  await expect(page.getByText(/^Invoice INV-\S+ confirmed, but its history could not be refreshed\./)).toBeVisible();
  // The list of the member's invoices can't but say that there is none yet.
  await expect(page.getByText(/^What was saved is recorded/)).toBeVisible();
  await expect(page.getByText(/could not be confirmed/)).toBeHidden();
});

test("a membership from its first day to its end: each step is there once on the server", async ({ page, trial }) => {
  // Triples the time limit, as the whole life of a membership runs in one test.
  test.slow();
  const { gymId, call } = await signInToGym(page, trial, "owner@tovrek.test");
  await page.goto(`/staff/live/members/add?businessId=${gymId}`);
  await page.getByLabel("Member name (required)").fill("Rani Paul");
  await page.getByLabel("Email (optional)").fill("rani@example.test");
  await page.getByRole("radio", { name: "Marine Drive" }).click();
  await button(page, "Add member").dblclick();
  await expect(page).toHaveURL(/\/staff\/live\/members\/[0-9a-f-]{36}/);
  const record = page.url();
  // The pathname leaves out any query, so its last part is the bare id.
  const memberId = new URL(record).pathname.split("/").at(-1)!;
  const open = async () => {
    await page.goto(record);
    await expect(page.getByRole("heading", { name: "Rani Paul" })).toBeVisible();
  };

  await button(page, "Issue membership period").click();
  await page.getByRole("radio", { name: "Monthly" }).click();
  await button(page, "Check dates").click();
  await recordPeriod(page);
  await button(page, "Issue invoice").click();
  await expect(page.getByText(/^Invoice issued: INV-\S+ Invoice history refreshed\.$/)).toBeVisible();
  await expect(page.getByText("Issued ₹1,800 · Paid ₹0 · Outstanding ₹1,800")).toBeVisible();

  await button(page, "Payment").click();
  await page.getByRole("radio", { name: "Marine Drive" }).click();
  await page.getByLabel("Reported amount in INR").fill("1800");
  await page.getByRole("radio", { name: "UPI", exact: true }).click();
  await button(page, "Record pending report").click();
  await expect(page.getByText(/^PAY-/)).toBeVisible();
  await open();
  await expect(page.getByRole("button", { name: "Pending payment of ₹1,800" })).toBeVisible();
  await expect(page.getByText("₹1,800", { exact: true })).toHaveCount(2);

  const [issued] = await storedOf<Invoice>(trial, "invoices", memberId);
  // Voided by a direct call, so the open page knows nothing of it until the record is loaded
  // again.
  await call("membershipInvoices.void", { invoiceId: issued!.id, reason: "Wrong plan", requestKey: "void" });
  await open();
  await expect(button(page, "Issue invoice")).toBeHidden();
  await button(page, "Review replacement invoice").click();
  await expect(button(page, "Confirm and issue replacement")).toBeDisabled();
  await page.getByRole("checkbox", { name: "I confirm a separate replacement invoice" }).click();
  // A double press must still give one replacement: the statuses below are exactly one voided and
  // one active, in that order.
  await button(page, "Confirm and issue replacement").dblclick();
  await expect(page.getByText(/^Replacement invoice issued: INV-\S+ Invoice history refreshed\.$/)).toBeVisible();
  await button(page, "Show invoice history (2)").click();
  await expect(page.getByText("Void reason: Wrong plan")).toBeVisible();
  const ofPeriod = await storedOf<Invoice>(trial, "invoices", memberId);
  expect(ofPeriod.map(({ status }) => status)).toEqual(["voided", "active"]);
  await expect(page.getByText(`${ofPeriod[1]!.invoiceReference} — Active · Replaces ${issued!.invoiceReference}`)).toBeVisible();

  await button(page, "Issue pass").click();
  // The token is read before Done puts it away, and typed into the scanner later in place of a
  // camera image.
  const token = await page.getByText(/^tvkp1_/).innerText();
  await button(page, "Done").click();
  await page.goto("/staff/live/attendance");
  await page.getByRole("radio", { name: "Marine Drive" }).click();
  await button(page, "Scan pass").click();
  const scanner = page.getByRole("dialog", { name: "Scan a member pass" });
  await scanner.getByLabel("Pass token").fill(token);
  await scanner.getByRole("button", { name: "Scan pass" }).click();
  await expect(scanner.getByText(/^Visit recorded: Rani Paul · /)).toBeVisible();

  await open();
  await expect(page.getByText("In the gym now")).toBeVisible();
  await button(page, "Record measurement").click();
  await page.getByLabel("Weight (kg, required)").fill("72.5");
  await button(page, "Save measurement").click();
  await expect(page.getByRole("button", { name: /^Correct the/ })).toBeVisible();
  // The new row stands there before its sheet has closed.
  await expect(page.getByRole("dialog")).toBeHidden();
  await page.getByLabel("New internal note").fill("Sore knee");
  await button(page, "Add note").click();
  await button(page, "Retract note").click();
  await button(page, "Confirm retract").click();
  await expect(page.getByText("No notes on this member yet.")).toBeVisible();
  await button(page, "Send or resend invitation").click();
  await button(page, "Send invitation").click();
  await expect(page.getByText(/^Invitation sent\./).first()).toBeVisible();

  await button(page, "Issue membership period").click();
  await button(page, "Check dates").click();
  await recordPeriod(page);
  await expect(page.getByText("Scheduled", { exact: true })).toBeVisible();
  await button(page, "Issue membership period").click();
  await page.getByLabel("Start date, optional").fill("2025-02-01");
  await page.getByLabel("Reason, required with a start date").fill("Paid then, never written down");
  await button(page, "Check dates").click();
  await recordPeriod(page);
  // A page that still scrolls swallows the tap, as it does for a finger.
  await button(page, "Enter owner exception reason").scrollIntoViewIfNeeded();
  await button(page, "Enter owner exception reason").click();
  await page.getByRole("textbox", { name: "Exception reason" }).fill("Paid in cash, found in the book");
  await button(page, "Save reason").click();
  // The renewed period, above it, has no invoice yet either.
  await button(page, "Issue invoice").last().click();
  await expect(page.getByText(/^Invoice issued: INV-/)).toBeVisible();
  // The page was loaded anew since the earlier invoices, so the message just awaited belongs to
  // this one, and the newest invoice stands last in the server's list.
  expect((await storedOf<Invoice>(trial, "invoices", memberId)).at(-1)!.endedPeriodExceptionReason).toBe("Paid in cash, found in the book");

  // Each pair names the button to press and the one that takes its place, so the member ends up
  // restored.
  for (const [change, after] of [
    ["Archive", "Restore"],
    ["Restore", "Archive"],
  ] as const) {
    await button(page, change).click();
    await page.getByRole("alertdialog").getByRole("button", { name: change }).click();
    await expect(button(page, after)).toBeVisible();
  }
  const kinds = ["membershipPeriods", "invoices", "paymentReports", "visits", "bodyMeasurements", "memberNotes"];
  const counts = await Promise.all(kinds.map(async (kind) => (await storedOf(trial, kind, memberId)).length));
  // Periods: the first, its renewal and the one from February 2025. Invoices: the voided one, its
  // replacement and the one for the ended period. The retracted note still counts, since
  // retracting hides it from the page but keeps the record.
  expect(counts).toEqual([3, 3, 1, 1, 1, 1]);
});

test("the gym's long list of invoices keeps nobody from a record, and pushes nothing away when it comes", async ({ page, trial }) => {
  const { gymId } = await signInToGym(page, trial, "owner@tovrek.test");
  const { member } = await aDebtor(trial);
  // Has to be in place before the page is opened, or the list could be answered before it is held.
  const letAnswer = await holdRequests(page, "**/membershipInvoices/list*");
  await page.goto(`/staff/live/members/${member.id}?businessId=${gymId}`);
  await expect(page.locator("#root").getByText("Loading invoices…")).toBeVisible();
  // Everything else above the notes is there.
  await expect(panel(page, "Today at this gym").getByText(/^Entry (not )?allowed/)).toBeVisible();
  await expect(panel(page, "Membership periods").getByText("Last valid day").first()).toBeVisible();
  const notes = page.getByRole("region", { name: /^Notes/ });
  const place = await notes.boundingBox();
  letAnswer();
  await expect(panel(page, "Invoices").getByText("Outstanding", { exact: true }).first()).toBeVisible();
  // The notes lie below the invoices, so a list that took more room than its loading state would
  // push them down. The position is measured from the viewport, and a jump in scrolling would show
  // here too.
  expect((await notes.boundingBox())!.y).toBe(place!.y);
});

test("a period that ended while its record stood open asks for the owner's reason before it is billed", async ({ page, trial }) => {
  const year = new Date().getFullYear() + 1;
  await trial.post("clock", { now: `${year}-03-10T06:00:00Z` });
  const { memberId, call, open } = await openNewMember(page, trial);
  // A monthly period from 11 February runs through 10 March, in leap years too. The clock stands
  // on that last day, so the invoice needs no reason yet; a day later, with the page still open,
  // it does.
  await call("membershipPeriods.create", { memberId, planKind: "monthly", startDate: `${year}-02-11`, reason: "Came with a colleague" });
  await open();
  await expect(button(page, "Issue invoice")).toBeEnabled();
  await trial.post("clock", { now: `${year}-03-11T06:00:00Z` });
  await button(page, "Issue invoice").click();
  const reason = page.getByRole("dialog", { name: "Owner exception reason" });
  await expect(reason.getByText(`This period ended on 10 Mar ${year}.`)).toBeVisible();
  await reason.getByRole("textbox", { name: "Exception reason" }).fill("Asked for it a day late");
  await reason.getByRole("button", { name: "Save reason" }).click();
  // Saving the reason does not issue the invoice, so the button is pressed a second time.
  await button(page, "Issue invoice").click();
  await expect(page.getByText(/^Invoice issued: INV-/)).toBeVisible();
  const [invoice] = await storedOf<Invoice>(trial, "invoices", memberId);
  expect(invoice).toMatchObject({ endedPeriodExceptionReason: "Asked for it a day late" });

  // What is said of it goes once it was voided elsewhere.
  await call("membershipInvoices.void", { invoiceId: invoice!.id, reason: "Typing error", requestKey: "journey-void" });
  await button(page, "Sync now").click();
  // Awaited first because it shows that the sync has arrived; the old message is checked after
  // that.
  await expect(button(page, "Review replacement invoice")).toBeVisible();
  await expect(page.getByText(/^Invoice issued: INV-/)).toBeHidden();
  // The server outlives this test within its worker, so the moment set here is not left standing.
  await trial.post("clock", { now: null });
});

test("reception sees neither invoices nor a way to record periods, an admin records them and the owner alone bills", async ({ page, trial }) => {
  const { memberId, call, open } = await openNewMember(page, trial);
  await call("membershipPeriods.create", { memberId, planKind: "monthly" });
  await open();
  await expect(button(page, "Issue invoice")).toBeVisible();

  await signIn(page, trial, "admin@tovrek.test");
  await open();
  await expect(button(page, "Issue membership period")).toBeVisible();
  // Text that comes with the loaded record is awaited before anything is expected to be hidden,
  // since a page still loading would pass such a check at once. The reception part below does the
  // same.
  await expect(page.getByText("No notes on this member yet.")).toBeVisible();
  await expect(button(page, "Issue invoice")).toBeHidden();

  await signIn(page, trial, "reception@tovrek.test");
  await open();
  await expect(page.getByRole("region", { name: "Invoices" })).toHaveText(/Payment history is unavailable with your current finance access\.$/);
  await expect(page.getByText("No notes on this member yet.")).toBeVisible();
  await expect(page.getByRole("checkbox", { name: "Visible to member" })).toBeHidden();
  await expect(button(page, "Issue membership period")).toBeHidden();
  await expect(button(page, "Issue invoice")).toBeHidden();
});
