/*
 * Checks the figures on the Today tab against the lists, the finance screens and the member's
 * record that show the same numbers. Figures are found and read through their spoken labels, and
 * are mostly compared as text with what stands elsewhere. Other tests cover who may see money,
 * what happens when one branch or figure gets no answer, and whether slow panels push others
 * about. Faults and blocked requests are set before the page opens, so that its first requests
 * already meet them.
 */
import type { Page } from "@playwright/test";
import { choose, fill, press } from "../controls";
import { aGuest } from "../front-desk/desk";
import { grantFinance } from "../gym-calls";
import { expect, type Trial, test } from "../journey";
import { openNewMember } from "../members/open-member";
import { openTab } from "../open-tab";
import { sentCalls } from "../sent-calls";
import { signIn } from "../sign-in";

test.use({ withinDay: true });

/**
 * The label must start with the name followed by a colon and a space, so "Outstanding" would not
 * find "Outstanding balances: …". One figure can stand on the page twice, which is why callers
 * take the first or expect a count of two.
 */
const figure = (page: Page, label: string) => page.locator(`[role="button"], [role="group"]`).and(page.locator(`[aria-label^="${label}: "]`));
const openToday = (page: Page) => openTab(page, "Today");

/** The figure that a row names, as it stands there. */
async function readFigure(page: Page, label: string): Promise<string> {
  const spoken = await figure(page, label).first().getAttribute("aria-label");
  // With "Checked in today" the cut is at 16 + 2 = 18 characters, so "Checked in today: 12. Opens
  // the list" gives "12". Splitting at a full stop with a space keeps decimals such as "1.5"
  // whole. A missing label gives an empty text.
  return (spoken ?? "").slice(label.length + 2).split(". ")[0]!;
}

async function openAs(page: Page, trial: Trial, email: string) {
  await signIn(page, trial, email);
  await page.goto("/staff/live");
}

test("the owner's figures open the lists that they count, and read the same there", async ({ page, trial }) => {
  await openAs(page, trial, "owner@tovrek.test");
  await expect(figure(page, "Collected today")).toBeVisible();
  // Kept as text, just as spoken, because the lists and finance screens below must show the very
  // same characters. All five are read before the first tap leads away from the tab.
  const [expiring, without, owed, reports, visits] = await Promise.all(
    ["Expiring in 7 days", "No current period", "Outstanding balances", "Payments to confirm", "Checked in today"].map((label) => readFigure(page, label)),
  );

  await figure(page, "Expiring in 7 days").first().click();
  await expect(page.getByRole("radio", { name: `Expiring · ${expiring}` })).toBeChecked();
  await openToday(page);
  await figure(page, "Members on roll").click();
  await expect(page.getByRole("radio", { name: /^All · / })).toBeChecked();
  // The same link once more, after another choice in the list.
  for (const _ of ["first", "again"]) {
    await openToday(page);
    await figure(page, "No current period").click();
    await expect(page.getByRole("radio", { name: `No period · ${without}` })).toBeChecked();
    await page.getByRole("radio", { name: /^Archived/ }).click();
  }

  await openToday(page);
  await figure(page, "Payments to confirm").first().click();
  const sections = page.getByRole("radiogroup", { name: "Finance sections" });
  await expect(sections.getByRole("radio", { name: "Payments", exact: true })).toBeChecked();
  await openToday(page);
  await expect(page.getByText(`${reports} reports are awaiting confirmation.`)).toBeVisible();
  await page.getByRole("button", { name: "Open finance" }).click();
  await sections.getByRole("radio", { name: "Overview", exact: true }).click();
  await expect(page.getByRole("button", { name: `Outstanding: ${owed}` })).toBeVisible();

  await openToday(page);
  await page.getByRole("radio", { name: "Marine Drive" }).click();
  // Marine Drive is chosen here, yet the count still covers all three branches and must equal the
  // figure read at the start.
  await expect(page.getByText(`${visits} visits today · 3 branches`)).toBeVisible();
  await expect(page.getByText(new RegExp(`^${visits} arrivals today · \\d+ last week\\.$`))).toBeVisible();
  await figure(page, "Checked in today").click();
  await expect(page.getByRole("heading", { name: "Attendance", level: 1 })).toBeVisible();
});

test("what a new member pays before there is an invoice settles it, and Today, Finance and the record say the same", async ({ page, trial }) => {
  const { memberId, call, open } = await openNewMember(page, trial);
  await call("membershipPeriods.create", { memberId, planKind: "monthly" });
  // Drops everything but digits and points: "₹1,800" becomes "1800" and then the number 1800,
  // which can be added to.
  const collected = async () => Number((await readFigure(page, "Collected today")).replace(/[^\d.]/g, ""));
  await page.goto("/staff/live");
  // Read before the payment, so the test holds whatever the trial has already collected or is
  // still owed.
  const [before, owed] = [await collected(), await readFigure(page, "Outstanding balances")];

  await open();
  await press(page, "Payment");
  await page.getByRole("radio", { name: "Marine Drive" }).click();
  await page.getByLabel("Reported amount in INR").fill("1800");
  await page.getByRole("radio", { name: "UPI", exact: true }).click();
  await press(page, "Record pending report");
  await expect(page.getByText(/^PAY-/)).toBeVisible();
  await page.goto("/staff/live/finance?section=payments");
  const report = page.getByRole("button", { name: /^Rani Paul/ });
  await report.click();
  await choose(page, "Receiving endpoint", "UPI code at the desk");
  // There is no invoice yet that the money could go to, so all 1800 is kept as an advance. Issuing
  // the invoice further down uses it up: 1800 issued, 1800 paid, 0 outstanding.
  await fill(page, {
    "Kept as advance (₹)": "1800",
    "Independent evidence reference (bank / merchant / terminal record)": "Line 12",
    "External reference (provider UTR / transaction id)": "UTR 4711",
  });
  await press(page, "Confirm payment");
  // The report leaves the queue once it is confirmed. Waiting for that keeps the invoice from
  // being issued ahead of the advance.
  await expect(report).toBeHidden();

  await open();
  await press(page, "Issue invoice");
  await expect(page.getByText("Issued ₹1,800 · Paid ₹1,800 · Outstanding ₹0")).toBeVisible();
  await page.goto("/staff/live");
  // Collected rises by the 1800, while the balance stays as it was, since the new invoice is
  // settled from the start.
  expect([await collected(), await readFigure(page, "Outstanding balances")]).toEqual([before + 1800, owed]);
  await page.goto("/staff/live/finance");
  await expect(page.getByRole("button", { name: `Outstanding: ${owed}` })).toBeVisible();
});

test("the desk sees no money, and a single right over it opens what it covers", async ({ page, trial, playwright }) => {
  // A request context of its own keeps the owner's session apart from the trainer's in the page.
  const owner = await playwright.request.newContext();
  await openAs(page, trial, "trainer@tovrek.test");
  await expect(figure(page, "Members on roll")).toBeVisible();
  // Either there are follow-ups or there is word that there are none. Both mean that this part has
  // loaded.
  await expect(page.getByText("All clear for today.").or(figure(page, "No current period")).first()).toBeVisible();
  const asked = async (path: string) => (await sentCalls(trial, path)).length;
  // Once the page has asked for its rights, the zeros below say that it chose not to ask for
  // money. Earlier they could just mean that it had not got that far.
  await expect.poll(() => asked("financeCapabilities.mine")).toBeGreaterThan(0);
  await expect(page.getByText("Open finance")).toBeHidden();
  expect([await asked("membershipInvoices.list"), await asked("membershipPayments.queue"), await asked("gymSummary.memberTrends")]).toEqual([0, 0, 0]);

  await grantFinance(owner, trial, "trainer@tovrek.test", "membership_invoices.read");
  // Leaving the tab and returning has to be enough for the new right to show, without loading the
  // page again.
  await openTab(page, "More");
  await openToday(page);
  await expect(figure(page, "Outstanding balances").first()).toBeVisible();
  await expect(page.getByRole("button", { name: "Open finance" })).toBeVisible();
  // The right to read invoices opens balances only. Payments to confirm stay absent, and the page
  // does not even ask for the queue or the report.
  expect([await figure(page, "Payments to confirm").count(), await asked("membershipPayments.queue"), await asked("financeReports.summary")]).toEqual([
    0, 0, 0,
  ]);
});

test("an arrival that one part of the tab hears of counts in all of them", async ({ page, trial, request }) => {
  await openAs(page, trial, "owner@tovrek.test");
  await page.getByRole("radio", { name: "Marine Drive" }).click();
  const before = Number(await readFigure(page, "Checked in today"));
  await expect(page.getByText(`${before} visits today · 3 branches`)).toBeVisible();

  // The guest arrives through another request context, so the page learns of it only by asking.
  // From 7 the count goes to 8 with the refresh of one panel, then to 9 with the sync, and the
  // figure and the chart's text must follow both times.
  await aGuest(request, trial);
  await page.getByRole("button", { name: "Refresh arrivals" }).click();
  await expect(page.getByText(`${before + 1} visits today · 3 branches`)).toBeVisible();
  await expect(page.getByText(new RegExp(`^${before + 1} arrivals today · `))).toBeVisible();
  expect(await readFigure(page, "Checked in today")).toBe(String(before + 1));

  await aGuest(request, trial);
  await page.getByRole("button", { name: "Sync now" }).click();
  await expect(page.getByText(`${before + 2} visits today · 3 branches`)).toBeVisible();
  expect(await readFigure(page, "Checked in today")).toBe(String(before + 2));
});

test("a branch that cannot be read is named, and the others are counted", async ({ page, trial }) => {
  const branches = await trial.get<{ id: string; name: string }[]>("records?kind=branches");
  const { id } = branches.find(({ name }) => name === "Marine Drive")!;
  // Queries carry their input in the address, so the branch's id there singles out its day list.
  // The same request for other branches goes through.
  const isOfBranch = ({ pathname, search }: URL) => pathname.endsWith("/attendanceVisits/dayList") && search.includes(id);
  await page.route(isOfBranch, (route) => route.abort());
  await openAs(page, trial, "owner@tovrek.test");
  await expect(page.getByText("Marine Drive could not be read, so the chart counts the branches that answered.", { exact: true })).toBeVisible();
  await expect(page.getByText("Arrivals per hour", { exact: true })).toBeVisible();
});

test("figures that got no answer come by themselves once the server answers", async ({ page, trial }) => {
  // Each fault is used up after two requests and nothing is pressed afterwards, so the figures can
  // only come from the page asking again by itself.
  for (const path of ["gymSummary.today", "membershipPayments.queue"]) await trial.post("faults", { path, kind: "page", times: 2 });
  await openAs(page, trial, "owner@tovrek.test");
  for (const label of ["Members on roll", "Payments to confirm", "Collected today"]) await expect(figure(page, label).first()).toBeVisible();
});

test("what is slow holds back its own panel only, and moves nothing when it arrives", async ({ page, trial }) => {
  await showsNothingThatMoves(page, trial, "owner@tovrek.test");
});

test("nor does it for who may see the money of one branch", async ({ page, trial, playwright }) => {
  const owner = await playwright.request.newContext();
  // Both rights are limited to Marine Drive, so this runs the same check for somebody who sees
  // only part of the money.
  for (const right of ["membership_invoices.read", "finance.payment.confirm"]) await grantFinance(owner, trial, "manager@tovrek.test", right, "Marine Drive");
  await showsNothingThatMoves(page, trial, "manager@tovrek.test");
});

async function showsNothingThatMoves(page: Page, trial: Trial, email: string) {
  const slow = ["attendanceVisits.dayList", "gymSummary.memberTrends", "membershipInvoices.list", "membershipPayments.queue"];
  // Four seconds leave time to measure the page while these panels are still empty. The rights
  // answer after half a second, well before the money they open.
  for (const path of slow) await trial.post("faults", { path, kind: "delay", ms: 4000, times: 4 });
  // Which money an admin may see is heard a little after the figures.
  await trial.post("faults", { path: "financeCapabilities.mine", kind: "delay", ms: 500, times: 4 });
  await openAs(page, trial, email);
  const parts = [
    figure(page, "Expiring in 7 days").first(),
    page.getByText("Arrivals today by branch"),
    page.getByText("Pick one branch to load its today view."),
  ];
  // Rounded, so that a fraction of a pixel does not count as a move. A hidden element has no box,
  // so the parts must be visible before this is called.
  const placesOf = () => Promise.all(parts.map(async (part) => Math.round((await part.boundingBox())!.y)));
  await expect(page.locator("#root").getByText("Loading hourly check-ins…")).toBeVisible();
  for (const part of parts) await expect(part).toBeVisible();
  // Has to be taken while the chart is still loading. Afterwards the slow panels would already be
  // in place and nothing could be seen to move.
  const places = await placesOf();
  await expect(page.getByText("Arrivals per hour", { exact: true })).toBeVisible();
  await expect(page.getByText(/^6-month average/)).toBeVisible();
  // Two of each are expected, so the second measurement waits until the slow money has arrived in
  // both of its places.
  await expect(figure(page, "Outstanding balances")).toHaveCount(2);
  await expect(page.getByRole("button", { name: /^Payments to confirm/ })).toHaveCount(2);
  expect(await placesOf()).toEqual(places);
}
