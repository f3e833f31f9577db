/*
 * Checks the spending helpers without rendering or network: the year plan, chart values, totals,
 * notes, rights and bar geometry. summaryOf builds small answers from the few fields a case cares
 * about, and most cases pass them straight to the functions under test. The expected numbers can
 * be worked out by hand from the inputs.
 */
import { spendingAccessDenied, spendingHiddenNote, spendingNetKeptVisible } from "./spending-access";
import {
  formatSpendingMoney,
  hasOtherCurrencySpending,
  spendingCashReturnNote,
  spendingCategories,
  spendingNegativeCategoryNote,
  spendingSupplierRefundNote,
  spendingTotals,
} from "./spending-figures";
import { planSpendingYear, type SpendingSummary, spendingFlowBars, spendingSourceBars } from "./spending-year";
import { stackBars } from "./stack-bars";

/**
 * Zeros for every amount, spread before a case's own fields so that those win.
 */
const NOTHING = { cashExpenseMinor: 0, supplierPayoutMinor: 0, supplierReturnMinor: 0, reimbursementMinor: 0, moneyOutMinor: 0, moneyInMinor: 0, netMinor: 0 };

/**
 * The cast is needed because the result has no access field, so it suits only functions that do
 * not read rights. Nothing is derived either: a case has to state moneyOutMinor itself, in
 * agreement with its parts.
 */
function summaryOf(months: Partial<SpendingSummary["months"][number]>[], byCategory: [string, number, string?][] = []): SpendingSummary {
  return {
    months: months.map((month) => ({ month: "2026-12", currency: "INR", ...NOTHING, ...month })),
    byCategory: byCategory.map(([category, amountMinor, currency = "INR"]) => ({ category, amountMinor, currency })),
  } as SpendingSummary;
}

// The cases cover the middle of a month, its last day, when nothing is running any more, and a
// first day whose year reaches back into the previous calendar year.
test.each([
  { today: "2026-12-17", from: "2026-01-01", running: ["2026-12"] },
  { today: "2026-12-31", from: "2026-01-01", running: [] },
  { today: "2025-03-01", from: "2024-04-01", running: ["2025-03"] },
])("the year up to $today starts on $from", ({ today, from, running }) => {
  const plan = planSpendingYear(today);
  expect([plan.from, plan.to, plan.months.length, plan.months.at(-1)?.month]).toEqual([from, today, 12, today.slice(0, 7)]);
  expect(plan.months.filter(({ label }) => label.endsWith(" (to date)")).map(({ month }) => month)).toEqual(running);
});

test("a month that got money back is drawn as zero, and keeps its sign in the total", () => {
  // November's out is -50,000 + 10,000 - 15,000 = -55,000 and December's is 20,000 + 3,000 =
  // 23,000. The dollar row falls in December too, so it would shift the totals if currency were
  // ignored.
  const summary = summaryOf([
    { month: "2026-11", cashExpenseMinor: -50_000, supplierPayoutMinor: 10_000, supplierReturnMinor: 15_000, moneyOutMinor: -55_000, moneyInMinor: 1_000 },
    { cashExpenseMinor: 20_000, reimbursementMinor: 3_000, moneyOutMinor: 23_000 },
    { currency: "USD", moneyOutMinor: 9 },
  ]);
  const plan = planSpendingYear("2026-12-17");
  // The last three bars are October, November and December. October is absent from the summary,
  // hence its empty values, as distinct from November's zeros.
  expect(
    spendingSourceBars(plan, summary, "INR")
      .slice(-3)
      .map(({ values }) => values),
  ).toEqual([{}, { cash: 0, supplier: 0, reimbursement: 0 }, { cash: 20_000, supplier: 0, reimbursement: 3_000 }]);
  // Index 10 is November, the eleventh of the twelve months.
  expect(spendingFlowBars(plan, summary, "INR")[10]?.values).toEqual({ in: 1_000, out: 0 });
  expect(spendingTotals(summary, "INR")).toEqual({ inMinor: 1_000, outMinor: -32_000, netMinor: 33_000 });
  // The range clause adds both months of cash: -50,000 + 20,000 = -30,000, printed as +₹300.00.
  expect(spendingCashReturnNote(summary, "INR")).toBe(
    "Net cash returned in 2026-11 (+₹500.00 more returns than expenses); returns exceeded expenses across the range by +₹300.00; the category chart omits the negative cash slice while money out keeps it.",
  );
  expect(spendingSupplierRefundNote(summary, "INR")).toMatch(/^Supplier refunds exceeded payouts in 2026-11: \+₹50\.00; /);
  // A dollar amount of 9 is enough to count, but a dollar month with only zeros is not.
  expect([hasOtherCurrencySpending(summary, "INR"), hasOtherCurrencySpending(summaryOf([{ currency: "USD" }]), "INR")]).toEqual([true, false]);
  expect([spendingCashReturnNote(summaryOf([{}]), "INR"), spendingSupplierRefundNote(summaryOf([{}]), "INR")]).toEqual([null, null]);
});

test("categories stand by amount, and what came back on balance is told apart", () => {
  // Water and cleaning tie so that the key decides their order, laundry has no label of its own,
  // salary is negative, and the cash row is in another currency.
  const summary = summaryOf(
    [],
    [
      ["water", 5],
      ["cleaning", 5],
      ["laundry", 9],
      ["salary", -2_000],
      ["cash", 7, "USD"],
    ],
  );
  expect(spendingCategories(summary, "INR").map(({ label }) => label)).toEqual(["laundry", "Cleaning", "Water"]);
  expect(spendingNegativeCategoryNote(summary, "INR")).toMatch(/^Refunds exceeded spend in Salaries \(\+₹20\.00 net returned\); /);
});

test("what the rights hide is named, and net money only stated when nothing is hidden", () => {
  const none = { payments: false, cash: false, suppliers: false, claims: false };
  const all = { payments: true, cash: true, suppliers: true, claims: true };
  // Names follow the order of SOURCES, not that of the access object; the last is joined with
  // "and" and the others with commas.
  expect(spendingHiddenNote({ ...none, cash: true })).toBe("Supplier payouts, Reimbursements and Money in are not available with your permissions.");
  expect(spendingHiddenNote({ ...all, payments: false })).toBe("Money in is not available with your permissions.");
  // A single right is enough not to be denied, whereas the next check shows that a single missing
  // one hides the net.
  expect([none, { ...none, cash: true }, all].map(spendingAccessDenied)).toEqual([true, false, false]);
  expect([spendingHiddenNote(all), spendingNetKeptVisible(all), spendingNetKeptVisible({ ...all, claims: false })]).toEqual([null, true, false]);
});

test("signed money has a sign on both sides of zero", () => {
  // The patterns tolerate other characters between sign and digits, since currency formatting can
  // differ between engines. Zero must show neither sign.
  expect([5000, 0, -5000].map((amount) => formatSpendingMoney(amount, "JPY").replace("¥", ""))).toEqual([
    expect.stringMatching(/^\+.*5,000$/),
    expect.stringMatching(/^[^+-]*0$/),
    expect.stringMatching(/^-.*5,000$/),
  ]);
});

test("bars fill their slots within limits, and layers stand on each other", () => {
  const twelve = Array.from({ length: 12 }, () => [1]);
  // The expected numbers imply a pad of 8. At width 336 a slot is 320 / 12 = 26.67, less a gap of
  // 6 is 20.67; at 150 the result of 5.17 is raised to 6, and at 600 the result of 42.67 is capped
  // at 26.
  expect([336, 150, 600].map((width) => Math.round(stackBars(twelve, { width, height: 180 }).barWidth * 100) / 100)).toEqual([20.67, 6, 26]);
  const { bars } = stackBars(
    [
      [30, 10],
      [0, 20],
    ],
    { width: 300, height: 116 },
  );
  // Height 116 leaves 100 between the pads, and the larger total is 40. So 30 takes 75 and starts
  // at 108 - 75 = 33, then 10 takes 25 above it and starts at 8.
  expect(bars.map(({ segments }) => segments)).toEqual([
    [
      { y: 33, height: 75 },
      { y: 8, height: 25 },
    ],
    [
      { y: 108, height: 0 },
      { y: 58, height: 50 },
    ],
  ]);
});
