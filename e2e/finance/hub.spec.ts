/*
 * Opens the Finance tab as the owner and as a trainer, and checks which sections appear, what they
 * show and when they are hidden. Rights, payments and a shifted clock are set through the API
 * beside the page, while injected faults delay or fail single calls to hold a passing state long
 * enough to be seen. The section chips are the common handle: tests wait for a checked chip before
 * they trust the rest of the screen.
 */
import type { Page } from "@playwright/test";
import { actAs, grantFinance } from "../gym-calls";
import { expect, test } from "../journey";
import { openTab } from "../open-tab";
import { cutOffTexts, enlargeText, seriousFindings, smallControls } from "../page-checks";
import { settledCalls } from "../sent-calls";
import { signIn } from "../sign-in";
import { stretchWaits } from "../stretch-waits";
import { aDebtor, cashReport } from "./receivables";

/**
 * The order counts, as it is compared with the chips on the screen. "Access" has to stay last,
 * because a test below takes the text after it for the content of the section.
 */
const SECTIONS = ["Overview", "Payments", "Invoices", "Cash", "Suppliers", "Reports", "Opening balances", "Razorpay", "Access"];

const chip = (page: Page, name: string) => page.getByRole("radiogroup", { name: "Finance sections" }).getByRole("radio", { name, exact: true });
/**
 * evaluateAll does not wait for chips to appear, so callers first wait until "Overview" is
 * checked.
 */
const chipNames = (page: Page) =>
  page
    .getByRole("radiogroup", { name: "Finance sections" })
    .getByRole("radio")
    .evaluateAll((chips) => chips.map((one) => one.getAttribute("aria-label")));

test("the owner walks through all sections of the Finance tab, and reads who else may act on money", async ({ page, trial }) => {
  const failures: string[] = [];
  // Listening starts before sign-in, so that an error thrown anywhere on the walk is in the list
  // compared at the end.
  page.on("pageerror", ({ message }) => failures.push(message));
  await signIn(page, trial, "owner@tovrek.test");
  await page.goto("/staff/live/finance");
  await expect(chip(page, "Overview")).toBeChecked();
  expect(await chipNames(page)).toEqual(SECTIONS);
  await expect(page.getByRole("button", { name: "Refresh finance access" })).toBeHidden();
  for (const section of SECTIONS) {
    await chip(page, section).click();
    await expect(chip(page, section)).toBeChecked();
    // This also passes when the text was never shown, as with a section that was ready at once.
    await expect(page.locator("#root").getByText("Loading this section…")).toBeHidden();
  }
  const holders = page.getByRole("region", { name: "Who holds finance access" }).or(page.getByText("Who holds finance access"));
  await expect(holders.first()).toBeVisible();
  // The receptionist's right to do so was taken away.
  await expect(page.getByText("Confirm payments", { exact: true })).toHaveCount(1);
  await expect(page.getByText(/\(reception\) · one branch/).first()).toBeVisible();
  // Comparing the lists themselves, and not their lengths, makes a failure print what was found.
  expect([await seriousFindings(page), await smallControls(page), failures]).toEqual([[], [], []]);
});

test("one right over money opens the tab for staff, and its end closes it again", async ({ page, trial, playwright }) => {
  await signIn(page, trial, "trainer@tovrek.test");
  await page.goto("/staff/live/finance");
  await expect(page.getByRole("region", { name: "You don't have access" })).toBeVisible();

  // The owner gets a cookie store apart from the page's. Signing in through page.request would
  // replace the trainer's session.
  const owner = await playwright.request.newContext();
  const grant = await grantFinance(owner, trial, "trainer@tovrek.test", "finance.cash_session.manage");
  await page.getByRole("button", { name: "Refresh finance access" }).click();
  await expect(chip(page, "Overview")).toBeChecked();
  expect(await chipNames(page)).toEqual(SECTIONS);

  // What was shown under the old rights is hidden until the new ones are known.
  await chip(page, "Access").click();
  // The delay holds the waiting state for a second. Without it the answer could arrive before the
  // next two checks look.
  await trial.post("faults", { path: "financeCapabilities.mine", kind: "delay", ms: 1000, times: 1 });
  await page.getByRole("button", { name: "Refresh finance access" }).click();
  await expect(page.getByText("Totals stay hidden until the new answer arrives.")).toBeVisible();
  await expect(chip(page, "Access")).toBeHidden();
  // The chip has to come back still checked: a refresh must not throw the reader back to
  // "Overview".
  await expect(chip(page, "Access")).toBeChecked();

  // This time nobody presses refresh. Leaving the tab and coming back has to be enough to notice
  // that the right is gone.
  await grant.revoke();
  await openTab(page, "Attendance");
  await page.getByRole("tab", { name: "Finance" }).click();
  await expect(page.getByRole("region", { name: "You don't have access" })).toBeVisible();
  await expect(chip(page, "Overview")).toBeHidden();
});

/** One of each kind: they open different registers. */
const RIGHTS = [
  "membership_invoices.void",
  "finance.payment.report_pending",
  "finance.cash_deposit.resolve_discrepancy",
  "finance.supplier.writeoff",
  "finance.claim.submit_self",
  "finance.receiving_accounts.manage",
];

test("a single right over money leaves no section empty", async ({ page, trial, playwright }) => {
  const owner = await playwright.request.newContext();
  await signIn(page, trial, "trainer@tovrek.test");
  const empty: string[] = [];
  // Each right is granted, tried on all sections and revoked before the next one, so that no
  // section is filled thanks to another right.
  for (const right of RIGHTS) {
    const grant = await grantFinance(owner, trial, "trainer@tovrek.test", right);
    // A full page load makes the app read the rights anew after the grant.
    await page.goto("/staff/live/finance");
    for (const section of SECTIONS) {
      await chip(page, section).click();
      await expect(page.getByText(/^Loading .*…$/)).toHaveCount(0);
      // Everything below the last chip.
      const [, content = ""] = (await page.getByRole("main").filter({ visible: true }).innerText()).split(/^Access$/m);
      // Pairs such as "finance.supplier.writeoff: Cash" are collected, so one run names all the
      // gaps. If no line reads just "Access", the content defaults to "" and counts as empty too.
      if (!content.trim()) empty.push(`${right}: ${section}`);
    }
    await grant.revoke();
  }
  expect(empty).toEqual([]);
});

test("without a network the owner reads so, whatever is typed elsewhere, and a link to reported payments opens them", async ({ page, trial, context }) => {
  await signIn(page, trial, "owner@tovrek.test");
  await page.goto("/staff/live/finance?section=payments");
  await expect(chip(page, "Payments")).toBeChecked();
  // The section from the link has to survive this detour: "Payments" is expected again after the
  // network returns.
  await openTab(page, "Members");
  await page.getByRole("button", { name: "Add member" }).click();
  await page.getByLabel("Member name (required)").fill("Meera");
  // The network goes only now, since the member form must be open and filled in first.
  await context.setOffline(true);
  await page.getByRole("tab", { name: "Finance" }).click();
  // For a moment the section says so too.
  await expect(page.getByRole("region", { name: "Needs internet" }).first()).toBeVisible();
  await expect(chip(page, "Payments")).toBeHidden();
  await context.setOffline(false);
  // A read that was under way may have succeeded by now.
  await page.getByRole("button", { name: "Try again" }).or(chip(page, "Payments")).click();
  await expect(chip(page, "Payments")).toBeChecked();
});

/** How much of the screen has moved by itself since the page was opened, as browsers count it. */
async function countMoves(page: Page): Promise<() => Promise<number>> {
  // The script runs at the start of each later page load, so countMoves has to be called before
  // the page under test is opened. The count starts from 0 with every load.
  await page.addInitScript(() => {
    const counted = Object.assign(window, { moved: 0 });
    new PerformanceObserver((moves) => {
      for (const { value } of moves.getEntries() as (PerformanceEntry & { value: number })[]) counted.moved += value;
    }).observe({ type: "layout-shift", buffered: true });
  });
  return () => page.evaluate(() => (window as unknown as { moved: number }).moved);
}

// `late` is the call held back, and `last` a text whose appearance tells that the screen is
// complete enough to read the count.
for (const { place, path, late, last } of [
  { place: "the overview", path: "finance", late: "financeReports.summary", last: /^Over these 12 months/ },
  { place: "the reported payments", path: "finance?section=payments", late: "membershipPayments.queue", last: /^Follow-ups due/ },
  { place: "the settings", path: "more/settings", late: "businessProfile.get", last: "Tovrek support" },
]) {
  test(`nothing moves in ${place} when the upper part is answered last`, async ({ page, trial }) => {
    await signIn(page, trial, "owner@tovrek.test");
    const moved = await countMoves(page);
    // What is ready waits a moment for the parts above it.
    await page.addInitScript(stretchWaits, 1_000);
    // Set after sign-in, so that signing in uses up none of the 20 delays. Repeated reads of the
    // same call are late as well.
    await trial.post("faults", { path: late, kind: "delay", ms: 1000, times: 20 });
    await page.goto(`/staff/live/${path}`);
    await expect(page.getByText(last).first()).toBeVisible();
    // A shift scores the share of the screen affected times the distance moved as a share of the
    // screen. Half the screen moving by a fifth gives 0.1 and fails.
    expect(await moved()).toBeLessThan(0.05);
  });
}

test("after midnight the overview asks for the gym's own day only, also when it opens first", async ({ page, trial }) => {
  // In India the next day has begun.
  await page.clock.setFixedTime(`${new Date().toISOString().slice(0, 10)}T20:00:00Z`);
  await signIn(page, trial, "owner@tovrek.test");
  // With the profile late, the overview opens before it can know the gym from that answer. Asking
  // for some other day first and then for the right one would make two calls, and the length below
  // would be 2.
  await trial.post("faults", { path: "businessProfile.get", kind: "delay", ms: 1000, times: 1 });
  await page.goto("/staff/live/finance");
  await expect(page.getByText(/^Over these 12 months/)).toBeVisible();
  const asked = await settledCalls(trial);
  expect(asked.filter(({ path }) => path === "financeReports.collectedByDay")).toHaveLength(1);
});

test("the overview counts what was recorded meanwhile, and all that waits for longer than its 30 days", async ({ page, trial }) => {
  await signIn(page, trial, "owner@tovrek.test");
  await page.goto("/staff/live/finance");
  const pending = page.getByRole("button", { name: /^Pending reports: ₹/ });
  // "Pending reports: ₹1,250.50" becomes 1250.5: everything but digits and dots is dropped, the
  // thousands comma included.
  const amount = async () => Number((await pending.getAttribute("aria-label"))!.replace(/[^\d.]/g, ""));
  const before = await amount();
  // The overview is left before anything is recorded, so the old figure has to be renewed on
  // return.
  await openTab(page, "Today");
  const call = await actAs(page.request, trial, "owner@tovrek.test");
  const { invoice } = await aDebtor(trial);
  await call("membershipPayments.report", cashReport(invoice, 12_300));
  // 40 days back lies outside the 30 days that the overview covers.
  await trial.post("clock", { now: new Date(Date.now() - 40 * 86_400_000).toISOString() });
  await call("membershipPayments.report", cashReport(invoice, 400_000));
  await trial.post("clock", { now: null });
  await openTab(page, "Finance");
  // 12_300 and 400_000 minor units are ₹123 and ₹4,000. A figure limited to 30 days would grow by
  // 123 only. Polling allows the old amount to stand until the new answer is in.
  await expect.poll(amount).toBe(before + 4123);
});

test("the overview's figures lead to their sections, and its periods compare what came in", async ({ page, trial }) => {
  await signIn(page, trial, "owner@tovrek.test");
  await page.goto("/staff/live/finance");
  for (const [figure, section] of [
    [/^Collected · 30 days: ₹/, "Reports"],
    [/^Pending reports: ₹/, "Payments"],
    [/^Outstanding: ₹/, "Invoices"],
    ["Open", "Opening balances"],
  ] as const) {
    // `exact` matters for "Open" alone, which would otherwise match any longer name containing it.
    // Playwright ignores it for patterns.
    await page.getByRole("button", { name: figure, exact: true }).click();
    await expect(chip(page, section)).toBeChecked();
    // The row of chips must have scrolled until the chosen one is wholly in view; being checked
    // does not prove that.
    await expect(chip(page, section)).toBeInViewport({ ratio: 1 });
    await chip(page, "Overview").click();
  }

  const collected = page.getByRole("region", { name: "Money collected" });
  await expect(collected).toContainText("Vs previous 7 days: ₹");
  // The panels below read such a summary too.
  await expect(page.getByRole("region", { name: "Spending by category" })).toContainText("₹");
  await expect(page.getByText(/^Over these 12 months the gym/)).toBeVisible();
  // The fault waits until the panels above are filled, or they would fail with it. The high count
  // leaves no automatic retry a way through.
  await trial.post("faults", { path: "financeReports.summary", kind: "status", status: 500, times: 1000 });
  await page.getByRole("radio", { name: "Year" }).click();
  await expect(page.getByText("Collections for this period could not be loaded.")).toBeVisible();
  // Nothing is clicked after the faults are lifted: the panel has to recover by itself.
  await trial.post("faults");
  await expect(collected).toContainText("Vs previous 12 months: ₹");

  const flow = page.getByRole("region", { name: "Money in vs money out" }).getByRole("img", { name: /^Per month/ });
  // Before a tap the label speaks of totals. After it, the label names one month with its two
  // amounts, which is how the test knows that the tap landed.
  await expect(flow).toHaveAttribute("aria-label", "Per month: monthly totals");
  await flow.locator("svg").scrollIntoViewIfNeeded();
  // The drawing itself lets taps through to what holds it.
  await flow.locator("svg").click({ position: { x: 12, y: 100 }, force: true });
  await expect(flow).toHaveAttribute("aria-label", /^Per month: [A-Z][a-z]{2} \d{4}, Money in ₹.+, Money out ₹/);

  await page.setViewportSize({ width: 320, height: 640 });
  await enlargeText(page);
  expect([await cutOffTexts(page), await seriousFindings(page)]).toEqual([[], []]);
});
