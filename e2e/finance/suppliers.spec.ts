/*
 * Walks the supplier side of the gym's finances through the browser: suppliers, bills, disputes,
 * payouts, credits and claims, with the cash drawer where money leaves in notes. The long first
 * test compares spending before and after a chain of steps in which each one uses what the last
 * left behind. The others look at single situations: lists that cannot be read, answers that come
 * late or get lost, a colleague's changes, narrow rights and a small screen. Injected faults and
 * held requests bring these about, and have to be in place before the press they are meant for.
 */
import type { Page } from "@playwright/test";
import { choose, fill, press } from "../controls";
import { actAs } from "../gym-calls";
import { holdRequests } from "../hold-requests";
import { expect, test } from "../journey";
import { enlargeText } from "../page-checks";
import { signIn } from "../sign-in";
import { confirmed, openCash, openDrawer, recordMovement } from "./cash-drawer";

const BRANCH = "Marine Drive";
const SUPPLIER = "Anchor Mats";
/**
 * This notice stands for a save that succeeded while the list could not be read again; two tests
 * expect it once, and one waits for it to go.
 */
const RECORDED = /^What was saved is recorded/;
/**
 * The evidence typed for a payout that is not tied to a cash movement. The cash payout names a
 * drawer session and movement instead.
 */
const proof = { "Evidence reference": "Line 4", "Account reference": "Main", "External reference": "TX1" };

async function openSuppliers(page: Page, tab: string): Promise<void> {
  await page.goto("/staff/live/finance");
  await choose(page, "Finance sections", "Suppliers");
  await choose(page, "Supplier records", tab);
}

const openTab = (page: Page, tab: string) => choose(page, "Supplier records", tab);
const sheetClosed = (page: Page) => expect(page.getByRole("dialog")).toBeHidden();
/**
 * The state is used as a pattern, so callers escape a full stop they mean literally, as in
 * "₹800.00 due\\. Unpaid".
 */
const billRow = (page: Page, state: string) => page.getByRole("button", { name: new RegExp(`^${SUPPLIER}\\. .*${state}`) });

/** The gym's date and time now: money cannot have moved later. */
function moneyTime(): Record<string, string> {
  // India is five and a half hours ahead of UTC. Shifting the clock first and then reading it as
  // UTC gives local values: 20:00 UTC on 1 March becomes 2 March, 01:30.
  const [date = "", time = ""] = new Date(Date.now() + 5.5 * 3_600_000).toISOString().split("T");
  return { "Money date (YYYY-MM-DD)": date, "Time (HH:MM)": time.slice(0, 5) };
}

/**
 * Ends with the press and does not wait for the sheet to close, because the first use expects a
 * refusal and the second a success.
 */
async function agreeOnLess(page: Page): Promise<void> {
  await billRow(page, "Disputed").click();
  await choose(page, "Action", "Resolve dispute");
  await choose(page, "Open dispute", /One mat is torn/);
  await choose(page, "Outcome", "Supplier agreement");
  await fill(page, { "Agreed amount (INR)": "800", Reason: "They take 200 off" });
  await press(page, "Resolve dispute");
}

/**
 * Drops all but digits and dots, so "₹1,550.00" gives 155_000. The text may hold one amount only,
 * since the digits of two would run together; callers cut it out first.
 */
const minorOf = (text: string) => Math.round(Number(text.replace(/[^\d.]/g, "")) * 100);

/** What the section's summary and the overview's chart say that the gym has spent. */
async function readSpending(page: Page): Promise<{ summary: number; overview: number }> {
  await openSuppliers(page, "Summary");
  const summary = await page.getByRole("group", { name: /^Actual spend: / }).getAttribute("aria-label");
  // Until the gym's zone is read the overview ends with the date in UTC, which may still be yesterday.
  const today = moneyTime()["Money date (YYYY-MM-DD)"];
  // The wait is set up before the overview is opened. It passes over answers for another end date
  // and stops at the one whose query ends on the gym's today.
  const answered = page.waitForResponse((response) => decodeURIComponent(response.url()).match(/spendingSummary.*"to":"([\d-]+)"/)?.[1] === today);
  await choose(page, "Finance sections", "Overview");
  await answered;
  const overview = await page.getByText(/^Over these 12 months the gym collected/).textContent();
  // The label is cut at a full stop followed by a space, which leaves the decimal point of the
  // amount alone. The sentence of the overview is cut between "and spent " and ", keeping".
  return { summary: minorOf(summary!.split(". ")[0]!), overview: minorOf(overview!.split("and spent ")[1]!.split(", keeping")[0]!) };
}

test("a month's spending: each rupee that left the gym is counted once", async ({ page, trial, browser }) => {
  await signIn(page, trial, "owner@tovrek.test");
  // Earlier spending is part of both figures, so the test compares the increase and not the
  // totals.
  const before = await readSpending(page);

  await openSuppliers(page, "Suppliers");
  await press(page, "Register a supplier");
  // Sending the empty form first shows that a name is demanded. The same sheet is then filled and
  // sent.
  await press(page, "Register supplier");
  await expect(page.getByRole("alert")).toHaveText("Enter the supplier name, up to 120 characters.");
  await fill(page, { "Supplier name": ` ${SUPPLIER} ` });
  await press(page, "Register supplier");
  await sheetClosed(page);

  await openTab(page, "Bills");
  await press(page, "Record a supplier bill");
  await choose(page, "Supplier", SUPPLIER);
  await choose(page, "Branch", BRANCH);
  await choose(page, "Category", "Equipment");
  // The bill is recorded before its amount is known; ₹1,000 is added as a step of its own and
  // becomes the amount due.
  await choose(page, "Amount", "Awaiting bill");
  await press(page, "Record bill");
  await sheetClosed(page);
  await billRow(page, "Amount unknown").click();
  await fill(page, { "Billed amount (INR)": "1,000" });
  await press(page, "Record billed amount");
  await sheetClosed(page);

  await billRow(page, "₹1,000.00 due").click();
  await choose(page, "Action", "Dispute");
  // The dispute is about ₹300, while the agreement below takes ₹200 off. The bill therefore ends
  // at ₹800, not at ₹700.
  await fill(page, { "Disputed amount (₹)": "300", Reason: "One mat is torn" });
  await press(page, "Mark disputed");
  await sheetClosed(page);
  // The agreement is tried too early on purpose: the bill still stands at ₹1,000.
  await agreeOnLess(page);
  // The refusal leaves the form as it is, and the agreed adjustment comes first.
  await expect(page.getByRole("alert")).toContainText("Record the agreed adjustment of the bill first.");
  await expect(page.getByLabel("Agreed amount (INR)")).toHaveValue("800");
  await choose(page, "Action", "Adjust");
  await fill(page, { "Revised amount (₹, blank for cancellation)": "800", "Agreement reference": "E-mail" });
  await press(page, "Record adjustment");
  await sheetClosed(page);
  await agreeOnLess(page);
  await sheetClosed(page);
  await expect(billRow(page, "₹800.00 due\\. Unpaid")).toBeVisible();

  // The cash leaves the drawer first, in one taking; a payout and a claim name that movement.
  await openCash(page);
  await openDrawer(page, BRANCH, "", "Movements");
  // One taking of ₹1,050 covers both the ₹800 for the bill and the ₹250 paid back for the claim at
  // the end.
  const taking = { "Amount (₹)": "1,050", Description: "Mats and tape", "Payee (counterparty, required for an expense)": "Reception" };
  await recordMovement(page, "Expense", taking);
  await confirmed(page);
  await openSuppliers(page, "Payouts");
  await press(page, "Record a verified payout");
  await choose(page, "Supplier", SUPPLIER);
  await choose(page, "Branch", BRANCH);
  await choose(page, "Linked bill", "Equipment · ₹800.00");
  await choose(page, "Payment method", "Cash");
  await fill(page, { "Verified payout amount (₹)": "800", ...moneyTime() });
  await choose(page, "Cash session", `${BRANCH} · INR`);
  await choose(page, "Cash movement", "Expense · ₹1,050.00");
  const linkedPayout = page.getByText(new RegExp(`^${SUPPLIER}Cash · .* · linked bill$`));
  // The row must be absent beforehand, or finding it after the lost answer would say nothing about
  // this payout.
  await expect(linkedPayout).toBeHidden();
  await trial.post("faults", { path: "supplierFinance.payouts.record", kind: "lost-answer", times: 1 });
  await press(page, "Record verified payout");
  // The heading belongs to the unanswered payout, and its disappearance after the retry shows that
  // the page now knows the outcome.
  const unclear = page.getByRole("heading", { name: "Record payout — not confirmed as saved" });
  await expect(page.getByRole("button", { name: "Retry the same request" })).toBeVisible();
  // It outlives its sheet, above the list, where the payout stands already: nobody enters it again.
  await page.keyboard.press("Escape");
  await sheetClosed(page);
  await expect(linkedPayout).toBeVisible();
  await press(page, "Retry the same request");
  await expect(unclear).toBeHidden();
  // The payout was stored at the first attempt, so the retry must find it and not add a second
  // row.
  await expect(linkedPayout).toHaveCount(1);

  // An advance, and the later bill that uses it up.
  await press(page, "Record a verified payout");
  await choose(page, "Supplier", SUPPLIER);
  await choose(page, "Branch", BRANCH);
  // No bill is chosen here, which makes this ₹500 an advance that can be applied to a bill later.
  await fill(page, { "Verified payout amount (₹)": "500", ...moneyTime(), ...proof });
  await press(page, "Record verified payout");
  await sheetClosed(page);
  await openTab(page, "Bills");
  await press(page, "Record a supplier bill");
  await choose(page, "Supplier", SUPPLIER);
  await choose(page, "Branch", BRANCH);
  await fill(page, { "Billed amount (₹)": "500" });
  // The same loss of an answer, now for a bill. Here the form is opened again to reach the retry
  // button.
  await trial.post("faults", { path: "supplierFinance.bills.create", kind: "lost-answer", times: 1 });
  await press(page, "Record bill");
  await expect(page.getByRole("button", { name: "Retry the same request" })).toBeVisible();
  await page.keyboard.press("Escape");
  await expect(billRow(page, "₹500.00 due")).toBeVisible();
  await press(page, "Record a supplier bill");
  await press(page, "Retry the same request");
  await sheetClosed(page);
  await expect(billRow(page, "₹500.00 due")).toHaveCount(1);
  await openTab(page, "Credits");
  await press(page, "Apply credit or write off");
  // Nothing of the advance has been used yet, so ₹500.00 is left, exactly the amount of the new
  // bill.
  await choose(page, "Source payout", `${SUPPLIER} · ₹500.00 left`);
  await choose(page, "Target bill", `${SUPPLIER} · Other · ₹500.00`);
  await fill(page, { "Amount (₹)": "500" });
  await press(page, "Apply credit");
  await sheetClosed(page);
  await openTab(page, "Bills");
  // Both bills are settled: the ₹800 one by the cash payout, the ₹500 one by the advance.
  await expect(billRow(page, "₹0.00 due\\. Paid")).toHaveCount(2);

  // This page has its own context, and the helper opens a relative address, so it needs the
  // trial's origin as its base.
  const desk = await browser.newPage({ baseURL: trial.origin });
  await signIn(desk, trial, "reception@tovrek.test");
  await openSuppliers(desk, "Claims");
  await press(desk, "Record a claim");
  await choose(desk, "Branch", BRANCH);
  await fill(desk, { "Claim amount (₹)": "250", "Description (optional)": "Tape" });
  await press(desk, "Record claim");
  await sheetClosed(desk);
  await expect(desk.getByText("₹250.00", { exact: true })).toBeVisible();
  // The desk can enter a claim but is not offered the step that pays it back; the owner does that
  // below.
  await expect(desk.getByRole("button", { name: "Verify a reimbursement" })).toBeHidden();
  await desk.close();

  await openTab(page, "Claims");
  await press(page, "Verify a reimbursement");
  await choose(page, "Expense claim", /^₹250.00/);
  await choose(page, "Payment method", "Cash");
  await fill(page, { "Reimbursement amount": "250", ...moneyTime() });
  await choose(page, "Cash session", `${BRANCH} · INR`);
  // Of the ₹1,050 taken from the drawer ₹800 belongs to the payout, so the movement is now offered
  // with the remaining ₹250.00.
  await choose(page, "Cash movement", "Expense · ₹250.00");
  await press(page, "Record reimbursement");
  await sheetClosed(page);

  const after = await readSpending(page);
  // The drawer gave ₹1,050 and the advance was ₹500, together ₹1,550 or 155_000 paise. The linked
  // payout, the applied credit and the reimbursement must not add to that, and both places have to
  // agree.
  expect([after.summary - before.summary, after.overview - before.overview]).toEqual([155_000, 155_000]);
});

test("a list that cannot be read after a new payout keeps its rows and says that it is recorded, so that nobody enters it again", async ({ page, trial }) => {
  await signIn(page, trial, "owner@tovrek.test");
  await openSuppliers(page, "Payouts");
  const payouts = page.getByText(/ · (linked bill|supplier advance)$/);
  // Counting does not wait, so the first rows have to be there before the number is taken.
  await expect(payouts).not.toHaveCount(0);
  const before = await payouts.count();
  await press(page, "Record a verified payout");
  await page.getByRole("radiogroup", { name: "Supplier", exact: true }).getByRole("radio").first().click();
  await choose(page, "Branch", BRANCH);
  await fill(page, { "Verified payout amount (₹)": "4321", ...moneyTime(), ...proof });
  // The fault lasts for many requests, so that repeated readings of the list fail too. It is set
  // after the first reading, which leaves rows to keep.
  await trial.post("faults", { path: "supplierFinance.payouts.list", kind: "status", status: 503, times: 1000 });
  await press(page, "Record verified payout");
  await sheetClosed(page);
  await expect(page.getByText(RECORDED)).toBeInViewport({ ratio: 1 });
  // The old rows stay and the new payout is not among them, which is why the notice has to be seen
  // in full.
  await expect(payouts).toHaveCount(before);
  // A post without a fault ends the earlier one. The page then reads the list again without any
  // press, the payout appears once and the notice goes.
  await trial.post("faults");
  await expect(page.getByText("₹4,321.00", { exact: true })).toHaveCount(1);
  await expect(page.getByText(RECORDED)).toBeHidden();
});

test("what is typed over a list stays where no list can be read after an earlier save, which is said once", async ({ page, trial }) => {
  await signIn(page, trial, "owner@tovrek.test");
  await openSuppliers(page, "Bills");
  await press(page, "Record a supplier bill");
  await page.getByRole("radiogroup", { name: "Supplier", exact: true }).getByRole("radio").first().click();
  await choose(page, "Branch", BRANCH);
  await choose(page, "Amount", "Awaiting bill");
  // Holding the request keeps the bill in the state of being sent, so its sheet can be closed and
  // another form filled before the answer comes.
  const letAnswer = await holdRequests(page, "**/supplierFinance/bills/create");
  await press(page, "Record bill");
  await expect(page.getByText("Sending. Wait for the server to answer.")).toBeVisible();
  await page.keyboard.press("Escape");
  await openTab(page, "Suppliers");
  await press(page, "Register a supplier");
  await fill(page, { "Supplier name": SUPPLIER });
  // These reads have to fail before the bill's answer is let through, because that answer sets off
  // the new reading.
  for (const path of ["supplierFinance.bills.list", "supplierFinance.suppliers.list", "financeCapabilities.mine"]) {
    await trial.post("faults", { path, kind: "status", status: 503, times: 1000 });
  }
  // Waiting for the refused list makes sure that the page has met the failure before the supplier
  // is sent.
  const refused = page.waitForResponse((response) => /bills\/list/.test(response.url()) && response.status() === 503);
  letAnswer();
  await refused;
  await press(page, "Register supplier");
  await sheetClosed(page);
  // Two saves, the bill and the supplier, now have lists that cannot be read, yet the notice must
  // appear only once.
  await expect(page.getByText(RECORDED)).toHaveCount(1);
  await expect(page.getByRole("button", { name: "Register a supplier" })).toBeVisible();
  // The page cannot show the new supplier while its list fails, so the server's records are asked
  // instead.
  expect(await trial.get("records?kind=suppliers")).toContainEqual(expect.objectContaining({ name: SUPPLIER }));
});

test("whoever adjusts a bill that a colleague has adjusted meanwhile is told, and then goes on from the new amount", async ({ page, trial, playwright }) => {
  const call = await actAs(await playwright.request.newContext(), trial, "owner@tovrek.test");
  // Each call of the colleague is a request of its own and gets a new key.
  const requestKey = () => crypto.randomUUID();
  const { supplier } = await call("supplierFinance.suppliers.create", { name: SUPPLIER, requestKey: requestKey() });
  const [branch] = await call("branches.list");
  const amount = { category: "other", currency: "INR", knowledge: "billed", amountMinor: 100_000 };
  const texts = { reference: null, description: null, dueOn: null };
  const bill = await call("supplierFinance.bills.create", { supplierId: supplier.id, branchId: branch.id, ...amount, ...texts, requestKey: requestKey() });

  await signIn(page, trial, "owner@tovrek.test");
  await openSuppliers(page, "Bills");
  await billRow(page, "₹1,000.00 due").click();
  await choose(page, "Action", "Adjust");
  const revised = { "Revised amount (₹, blank for cancellation)": "800" };
  await fill(page, { ...revised, Reason: "One mat is torn", "Agreement reference": "E-mail" });
  // Lets a colleague lower the bill while the sheet is open, then sends the sheet. The previous
  // amount has to be what the bill stands at, so the calls form a chain: 100_000 to 95_000, then
  // 95_000 to 90_000. The wait for the list begins before the event that triggers it.
  const tellsOfColleague = async (previousAmountMinor: number, revisedAmountMinor: number, shown: string) => {
    const adjustment = { outcome: "reduction", previousAmountMinor, revisedAmountMinor, reason: "Late", agreementReference: "Letter" };
    await call("supplierFinance.bills.adjust", { billId: bill.id, ...adjustment, requestKey: requestKey() });
    const newList = page.waitForResponse(/bills\/list/);
    await page.evaluate(() => document.dispatchEvent(new Event("visibilitychange")));
    await newList;
    // The sheet lies over the list, so the row only has to be in the page, not in sight.
    await expect(billRow(page, `${shown} due`)).toBeAttached();
    await press(page, "Record adjustment");
    // The refusal brings the sheet up to date: the colleague's amount stands in it twice, next to
    // the alert.
    await expect(page.getByRole("dialog").getByText(shown)).toHaveCount(2);
    await expect(page.getByRole("alert")).toContainText("The amount of this bill has changed meanwhile.");
  };
  await tellsOfColleague(100_000, 95_000, "₹950.00");
  // What is typed after a refusal belongs to the amount that stands there then.
  await fill(page, { Reason: "Two mats are torn" });
  await tellsOfColleague(95_000, 90_000, "₹900.00");
  // Over a slow network the next adjustment goes on from the answer to this one, not from the list.
  const letListCome = await holdRequests(page, /bills\/list/);
  // Nobody has changed the bill since the last refusal, so this time the ₹800 goes through against
  // the ₹900 shown.
  await press(page, "Record adjustment");
  await billRow(page, "₹800.00 due").click();
  await choose(page, "Action", "Adjust");
  // The list is still held, so this form can know of the ₹800 only from the last answer. Had it
  // started from ₹900, the server would refuse it.
  await fill(page, { "Revised amount (₹, blank for cancellation)": "700", Reason: "Another one", "Agreement reference": "E-mail" });
  await press(page, "Record adjustment");
  await expect(billRow(page, "₹700.00 due")).toBeVisible();
  // The held lists are let go only after ₹700.00 has shown without them.
  letListCome();
});

test("a claim that is refused only after its sheet was closed comes back with its entries and the reason", async ({ page, trial }) => {
  await signIn(page, trial, "owner@tovrek.test");
  await openSuppliers(page, "Claims");
  await press(page, "Record a claim");
  await choose(page, "Branch", BRANCH);
  await fill(page, { "Claim amount (₹)": "250" });
  // A server error does not tell whether the claim was saved, so the sheet offers the same request
  // again.
  await trial.post("faults", { path: "supplierFinance.claims.create", kind: "status", status: 500 });
  await press(page, "Record claim");
  await expect(page.getByRole("dialog").getByRole("button", { name: "Retry the same request" })).toBeVisible();
  await page.keyboard.press("Escape");
  await sheetClosed(page);
  // A claim from the list proves that the list is in view and the sheet out of the way before the
  // retry is pressed there.
  await expect(page.getByText("Cleaning claim")).toBeVisible();
  // This time the answer is a clear refusal, so the sheet has to come back with the reason and the
  // ₹250 still in it.
  await trial.post("faults", { path: "supplierFinance.claims.create", kind: "status", status: 403 });
  await press(page, "Retry the same request");
  await expect(page.getByRole("dialog").getByRole("alert")).toContainText("You do not have access for this action.");
  await expect(page.getByLabel("Claim amount (₹)")).toHaveValue("250");
});

test("one right over claims opens the section with nothing but own claims in it", async ({ page, trial }) => {
  await signIn(page, trial, "reception@tovrek.test");
  await openSuppliers(page, "Bills");
  // The bills open as an empty list for this account, whereas the three sections in the loop say
  // that access is denied.
  await expect(page.getByText("No supplier bills")).toBeVisible();
  await expect(page.getByRole("button", { name: "Record a supplier bill" })).toBeHidden();
  for (const tab of ["Payouts", "Credits", "Summary"]) {
    await openTab(page, tab);
    await expect(page.getByRole("region", { name: "You don't have access" })).toBeVisible();
  }
  await openTab(page, "Claims");
  await expect(page.getByText("Cleaning claim")).toBeVisible();
  await openTab(page, "Suppliers");
  await expect(page.getByText("No suppliers registered yet.")).toBeVisible();
});

test("on a narrow screen with large text the keyboard leaves room for a long form's field and button", async ({ page, trial }) => {
  await page.setViewportSize({ width: 320, height: 640 });
  await signIn(page, trial, "owner@tovrek.test");
  await openSuppliers(page, "Payouts");
  await enlargeText(page);
  await press(page, "Record a verified payout");
  const field = page.getByLabel("Evidence reference");
  await field.click();
  // Taking 270 pixels off the height imitates the keyboard that opens when the field is touched.
  await page.setViewportSize({ width: 320, height: 370 });
  // A ratio of 1 demands the whole field, and below it the whole button; a visible edge would not
  // be enough.
  await expect(field).toBeInViewport({ ratio: 1 });
  await expect(page.getByRole("button", { name: "Record verified payout" })).toBeInViewport({ ratio: 1 });
});
