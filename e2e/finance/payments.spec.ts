/*
 * Follows payment reports from the desk to the books: they are reported, confirmed in parts,
 * followed up or closed, and the invoices, the day's collection and the stored payments have to
 * agree afterwards. The tests take a member with an unpaid invoice from the receivables helpers,
 * then mix steps in the browser with direct calls to the server. Amounts are typed and shown in
 * rupees but compared in paise, so ₹600.75 is 60_075. Rows are found by the member's name and the
 * amount still open, so the order of the confirmations decides which row a later step finds.
 */
import type { Page } from "@playwright/test";
import { choose, fill, press } from "../controls";
import { actAs } from "../gym-calls";
import { expect, test } from "../journey";
import { openTab } from "../open-tab";
import { cutOffTexts, enlargeText, seriousFindings, smallControls } from "../page-checks";
import { signIn } from "../sign-in";
import { aDebtor, cashReport, recordsOf, type StoredPayment, type StoredReport } from "./receivables";

const openPayments = (page: Page) => page.goto("/staff/live/finance?section=payments");
/**
 * The texts must appear in the row's name in the order given, with anything between them. They are
 * escaped first, because an amount such as ₹1,000.75 contains a dot that would otherwise match any
 * character.
 */
const row = (page: Page, ...texts: string[]) => page.getByRole("button", { name: new RegExp(texts.map(escaped).join(".*")) });
const escaped = (text: string) => text.replace(/[.*+?^${}()|[\]\\]/g, "\\$&");
const tab = (page: Page, name: string) => choose(page, "What to do with this report", name);

test("cash that the desk reports without a network goes from there into the books, and every figure agrees on the way", async ({
  page,
  trial,
  context,
  browser,
  playwright,
}) => {
  // The test goes offline, waits up to a minute for the report to be sent and then walks through
  // many screens, so it gets four minutes.
  test.setTimeout(240_000);
  // The member needs a phone number because the WhatsApp message is opened further down.
  const { member, invoice } = await aDebtor(trial, ({ phone }) => phone !== null);
  const desk = await (await browser.newContext()).newPage();
  await signIn(desk, trial, "reception@tovrek.test");
  await desk.goto(`${trial.origin}/staff/live`);
  await expect(desk.getByText(/^Last synced/)).toBeVisible();
  // The page has to be loaded and its service worker active before the network goes, or the desk
  // would have nothing to work with offline.
  await desk.waitForLoadState("networkidle");
  await desk.evaluate(() => navigator.serviceWorker.ready);
  await desk.context().setOffline(true);
  await press(desk, "Payment");
  await desk.getByLabel("Search members on roll by name or number").fill(member.memberNumber);
  await desk.keyboard.press("Enter");
  // A name given as a string matches any part of the label, so the separator and the number are
  // enough to find the member.
  await desk.getByRole("radio", { name: ` · ${member.memberNumber}` }).click();
  await desk.getByRole("radio", { name: "Marine Drive" }).click();
  await desk.getByLabel("Reported amount in INR").fill("1000.75");
  await desk.getByRole("radio", { name: "Cash", exact: true }).click();
  await press(desk, "Record pending report");
  await expect(desk.getByRole("region", { name: "Saved on this phone", exact: true })).toBeVisible();
  await desk.context().setOffline(false);
  // Reads the reports afresh at each call, so it can be polled and used again later for the same
  // member.
  const reportsOfMember = async () => (await recordsOf<StoredReport>(trial, "paymentReports")).filter(({ memberId }) => memberId === member.id);
  // The desk sends the saved report by itself once the network is back. Exactly one pending report
  // is expected, so one sent twice would fail here.
  await expect.poll(async () => (await reportsOfMember()).filter(({ status }) => status === "pending").length, { timeout: 60_000 }).toBe(1);

  const owner = await actAs(await playwright.request.newContext(), trial, "owner@tovrek.test");
  // The Canadian format writes a date as YYYY-MM-DD, and the time zone makes it the gym's day:
  // 20:00 UTC is already the next day in India.
  const today = new Intl.DateTimeFormat("en-CA", { timeZone: "Asia/Kolkata" }).format(new Date());
  const collectedToday = async () => (await owner("financeReports.collectedByDay", { from: today, to: today })).days[0]?.amountMinor ?? 0;
  // Other payments may already count towards today, so the later checks compare with this figure
  // and not with zero.
  const before = await collectedToday();

  // A part is confirmed against the invoice, some of it is kept as an advance.
  await signIn(page, trial, "owner@tovrek.test");
  await openPayments(page);
  await row(page, member.displayName, member.memberNumber, "₹1,000.75", "Pending").click();
  await page.getByRole("checkbox", { name: new RegExp(`^${invoice.invoiceReference}`) }).click();
  // The parts have to add up: ₹500.50 for the invoice and ₹100.25 as an advance make the verified
  // ₹600.75. Of the reported ₹1,000.75 that leaves ₹400.00 open, which is the amount the row shows
  // next.
  await fill(page, {
    [`Allocate to ${invoice.invoiceReference} (₹)`]: "500.50",
    "Reported portion resolved (₹)": "600.75",
    "Verified payment amount (₹)": "600.75",
    "Kept as advance (₹)": "100.25",
  });
  // Beside the branch, at the button.
  await expect(page.getByText("₹600.75", { exact: true })).toBeInViewport();
  await press(page, "Confirm payment");
  await row(page, member.displayName, "₹400.00", "Partially confirmed").click();
  // The whole verified amount counts as collected, the advance included: 60_075 paise, not just
  // the 50_050 that went to the invoice.
  expect(await collectedToday()).toBe(before + 60_075);
  const memberHistory = await owner("membershipPayments.memberHistory", { memberId: member.id });
  // What is left of the report stands there too, at the same time.
  expect(memberHistory.payments).toContainEqual(expect.objectContaining({ status: "confirmed", amountMinor: 60_075 }));

  // What is open is followed up, today.
  await press(page, "WhatsApp");
  await expect(page.getByRole("dialog").getByRole("textbox", { name: "Message", exact: true })).toHaveValue(/An amount of ₹400\.00 is pending/);
  await page.keyboard.press("Escape");
  await tab(page, "History");
  await expect(page.getByText("Confirmation 1", { exact: true })).toBeVisible();
  await expect(page.getByText("Retained ₹100.25", { exact: true })).toBeVisible();
  await tab(page, "Follow-ups");
  await fill(page, { "Follow-up note": "Pays the rest tonight", "Next follow-up date (YYYY-MM-DD, optional)": today });
  await press(page, "Add follow-up");
  await expect(page.getByText("Pays the rest tonight", { exact: true })).toBeVisible();
  await expect(page.getByLabel("Follow-up note")).toHaveValue("");
  await page.keyboard.press("Escape");
  // Leaving the section and coming back shows the overview, where the follow-up dated today has to
  // be listed with its one note.
  await openTab(page, "Attendance");
  await openTab(page, "Finance");
  const due = page.getByRole("region", { name: /^Follow-ups due/ }).or(page.getByText(/^Follow-ups due/));
  await due.first().scrollIntoViewIfNeeded();
  await expect(page.getByText(/PAY-\d+ · .+ · 1 note$/).first()).toBeVisible();

  // Two more reports of the same member: one tells of the same money, one of money that never came.
  const open = (await reportsOfMember()).find(({ status }) => status === "partially_confirmed")!;
  // The first report was received at the branch chosen at the desk, which may differ from the
  // invoice's. The new reports take that branch, so that the duplicate belongs to the same place
  // as the one it repeats.
  const sameBranch = { ...invoice, branchId: open.receivingBranchId };
  // 40_000 paise is the same ₹400.00 that is still open on the first report. The two rows differ
  // by their state, Pending against Partially confirmed, which is why the next steps name the
  // state.
  const { report: twice } = await owner("membershipPayments.report", cashReport(sameBranch, 40_000));
  const { report: never } = await owner("membershipPayments.report", cashReport(sameBranch, 9_900));
  await openPayments(page);
  await row(page, member.displayName, "₹400.00", "Pending").click();
  await tab(page, "Resolve");
  await choose(page, "How the report ends", "Duplicate report");
  await fill(page, { "Reason (required)": "Typed again at the desk" });
  await choose(page, "Report to keep", new RegExp(`^${open.acknowledgementReference}`));
  await press(page, "Record resolution");
  await expect(row(page, member.displayName, "₹400.00", "Pending")).toBeHidden();
  await row(page, member.displayName, "₹99.00").click();
  await tab(page, "Resolve");
  // The citation repeats the reason word for word, which has to be refused. Only the citation is
  // then changed.
  await fill(page, { "Reason (required)": "No money in the drawer", "Independent outcome citation": "No money in the drawer" });
  await press(page, "Record resolution");
  await expect(page.getByRole("alert")).toHaveText("Cite the independently checked outcome — it must differ from the reason, not repeat it.");
  await fill(page, { "Independent outcome citation": "Count of the evening" });
  await press(page, "Record resolution");
  await expect(row(page, member.displayName, "₹99.00")).toBeHidden();
  await page.getByRole("checkbox", { name: "Resolved history" }).click();
  await expect(page.getByText(twice.acknowledgementReference, { exact: true })).toBeVisible();
  await expect(page.getByText(never.acknowledgementReference, { exact: true })).toBeVisible();

  // The invoice owes what was not settled; closed reports have booked nothing.
  await choose(page, "Finance sections", "Invoices");
  // Only the allocated ₹500.50 lowers the invoice; the advance of ₹100.25 does not. An invoice of
  // 500_000 paise would be left with 449_950, shown as ₹4,499.50.
  const owed = ((invoice.amountMinor - 50_050) / 100).toLocaleString("en-IN", { minimumFractionDigits: 2 });
  await row(page, "INV-").last().scrollIntoViewIfNeeded();
  await expect(row(page, invoice.invoiceReference, `₹${owed}`)).toBeVisible();
  expect(await collectedToday()).toBe(before + 60_075);
  await context.close();
});

test("of two people who confirm the same report one is told what happened, and the money is booked once", async ({ page, trial, browser }) => {
  const { member, invoice } = await aDebtor(trial);
  await signIn(page, trial, "owner@tovrek.test");
  const caller = await actAs(page.request, trial, "owner@tovrek.test");
  await caller("membershipPayments.report", cashReport(invoice, 120_050));
  // The second person needs a separate browser context, because two sign-ins in one context would
  // share their cookies.
  const admin = await (await browser.newContext()).newPage();
  await signIn(admin, trial, "admin@tovrek.test");
  // The same amount in all three fields resolves that part of the report entirely as an advance,
  // without touching an invoice.
  const asAdvance = (amount: string) => ({ "Reported portion resolved (₹)": amount, "Verified payment amount (₹)": amount, "Kept as advance (₹)": amount });
  // Both sheets are opened and filled before either is sent, so both start from the full
  // ₹1,200.50.
  for (const phone of [page, admin]) {
    await phone.goto(`${trial.origin}/staff/live/finance?section=payments`);
    await row(phone, member.displayName, "₹1,200.50").click();
    await fill(phone, asAdvance("200.50"));
  }
  // This confirmation takes ₹200.50 and leaves ₹1,000.00. The other sheet still asks for the same
  // ₹200.50 and must be stopped, or the money would be booked twice.
  await press(page, "Confirm payment");
  await row(page, member.displayName, "₹1,000.00").click();
  await press(admin, "Confirm payment");
  await expect(admin.getByRole("alert")).toContainText("Check that it is not the same money.");
  // After the warning both people go for the remaining ₹1,000.00, and only the first to press can
  // have it.
  await fill(admin, asAdvance("1000"));
  await fill(page, asAdvance("1000"));
  await press(page, "Confirm payment");
  await expect(row(page, member.displayName, "₹1,000.00")).toBeHidden();
  // By now the report has left the other one's list, too: the open sheet stays.
  const queue = admin.waitForResponse(/membershipPayments\/queue/);
  await admin.evaluate(() => void document.dispatchEvent(new Event("visibilitychange")));
  await queue;
  await press(admin, "Confirm payment");
  await expect(admin.getByRole("alert")).toContainText("This payment report is not open any more.");
  // The refusal leaves the typed amount in place, although the report behind the sheet is closed.
  await expect(admin.getByLabel("Kept as advance (₹)")).toHaveValue("1000");
  await admin.keyboard.press("Escape");
  await expect(row(admin, member.displayName, "₹1,000.00")).toBeHidden();
  const payments = (await recordsOf<StoredPayment>(trial, "payments")).filter(({ memberId }) => memberId === member.id);
  // The member may have other payments, so the list is narrowed to the two amounts in question. A
  // double booking would show up as a third entry and fail the comparison.
  expect(payments.map(({ amountMinor }) => amountMinor).filter((amount) => [20_050, 100_000].includes(amount))).toEqual([20_050, 100_000]);
});

test("a confirmation whose answer was lost is sent again as it was, and a refused one keeps what was typed", async ({ page, trial }) => {
  const { member, invoice } = await aDebtor(trial);
  await signIn(page, trial, "owner@tovrek.test");
  const caller = await actAs(page.request, trial, "owner@tovrek.test");
  // The helper builds a cash report; overriding the method makes it one that needs a receiving
  // endpoint and evidence.
  await caller("membershipPayments.report", { ...cashReport(invoice, 77_700), method: "upi" });
  await openPayments(page);
  await row(page, member.displayName, "₹777.00").click();
  await press(page, "Confirm payment");
  await expect(page.getByRole("alert")).toHaveText("Choose the owner-configured receiving endpoint for this non-cash payment.");
  await choose(page, "Receiving endpoint", "UPI code at the desk");
  await fill(page, {
    "Independent evidence reference (bank / merchant / terminal record)": "Line 12",
    "External reference (provider UTR / transaction id)": "UTR 4711",
  });
  // Nothing has been allocated or kept as an advance yet, so the parts do not reach the verified
  // ₹777.00. Filling in the advance below closes that gap.
  await press(page, "Confirm payment");
  await expect(page.getByRole("alert")).toContainText("must add up to the verified amount");
  await expect(page.getByLabel("External reference (provider UTR / transaction id)")).toHaveValue("UTR 4711");
  await fill(page, { "Kept as advance (₹)": "777" });
  // The confirmation gets no answer once, so the page cannot tell whether it was saved and shows
  // what was sent beside a retry button.
  await trial.post("faults", { path: "membershipPayments.confirm", kind: "no-answer", times: 1 });
  await press(page, "Confirm payment");
  await expect(page.getByText("merchant_record: Line 12", { exact: true })).toBeVisible();
  await expect(page.getByRole("button", { name: "Retry the same request" })).toBeVisible();

  // Closing the sheet loses nothing.
  await page.keyboard.press("Escape");
  await row(page, member.displayName, "₹777.00").click();
  // The retry meets a second fault: this time the payment is stored, but the answer to it is lost.
  await trial.post("faults", { path: "membershipPayments.confirm", kind: "lost-answer", times: 1 });
  await press(page, "Retry the same request");
  // Counts by member and amount, so that other payments of this member do not disturb the result.
  const countPayments = async () =>
    (await recordsOf<StoredPayment>(trial, "payments")).filter(({ memberId, amountMinor }) => memberId === member.id && amountMinor === 77_700).length;
  // The click returns before the server has finished, so the count is polled. It must still be one
  // after the sheet is closed.
  await expect.poll(countPayments).toBe(1);
  await expect(page.getByText(/^Not confirmed as saved/)).toBeVisible();
  // Whoever looks in the list finds out that it was saved.
  await page.keyboard.press("Escape");
  await expect(row(page, member.displayName, "₹777.00")).toBeHidden();
  expect(await countPayments()).toBe(1);
});

test("hundreds of open reports scroll and are filtered at once, and the sheet holds with large text", async ({ page, trial }) => {
  const { invoice } = await aDebtor(trial);
  await signIn(page, trial, "owner@tovrek.test");
  const caller = await actAs(page.request, trial, "owner@tovrek.test");
  // The amounts run from 100 to 599 paise, ₹1.00 to ₹5.99. Each call to the helper makes its own
  // request key, so the 500 reports count as separate requests.
  await Promise.all(Array.from({ length: 500 }, (_, place) => caller("membershipPayments.report", cashReport(invoice, 100 + place))));
  await openPayments(page);
  // The state ends the row's name, so the pattern finds rows in either open state and leaves other
  // buttons out.
  const reports = page.getByRole("button", { name: /(Pending|Partially confirmed)$/ });
  await expect(reports.first()).toBeVisible();
  // Fewer than 60 buttons for at least 500 reports means that only a part of the rows is in the
  // page at a time.
  expect(await reports.count()).toBeLessThan(60);
  await choose(page, "Payment reports", "Partial");
  await expect(page.getByRole("button", { name: /Pending$/ })).toHaveCount(0);
  expect([await seriousFindings(page), await smallControls(page)]).toEqual([[], []]);

  await page.setViewportSize({ width: 320, height: 640 });
  await enlargeText(page);
  // The rows find their new heights first.
  await expect.poll(() => cutOffTexts(page)).toEqual([]);
  // The filter still shows partly confirmed reports, so the sheet that opens here is one with an
  // amount left to settle.
  await reports.first().click();
  await expect(page.getByLabel("Kept as advance (₹)")).toBeVisible();
  await expect.poll(() => cutOffTexts(page)).toEqual([]);
  expect(await seriousFindings(page)).toEqual([]);
});
