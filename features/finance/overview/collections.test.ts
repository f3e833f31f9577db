/*
 * Checks the arithmetic behind the finance overview: how periods are cut into buckets, how reports
 * become totals and percentages, and how opening balances and figures are put into words. Plain
 * objects stand in for reports, and today is passed in as text, so the results depend on neither a
 * service nor the clock.
 */
import { daysBetween, planCollectionsPeriod } from "./collections-period";
import { collectionsAccessDenied, collectionsTotals, comparePct, hasOtherCurrencyCollections } from "./collections-totals";
import { openingBalanceFigures, openingBalanceRecordCount } from "./opening-balance-figures";
import { readOverviewFigures } from "./overview-figures";

// Each range is written as "from to". For the year up to 2026-12-17 the buckets start on
// 2026-01-01 and cover 351 days, so the earlier window is the 351 days that end on 2025-12-31 and
// starts on 2025-01-15. The other rows cover the turn of a year and leap days.
test.each([
  { key: "week", today: "2026-12-17", first: "2026-12-11 2026-12-11", last: "2026-12-17 2026-12-17", previous: "2026-12-04 2026-12-10" },
  { key: "week", today: "2025-01-01", first: "2024-12-26 2024-12-26", last: "2025-01-01 2025-01-01", previous: "2024-12-19 2024-12-25" },
  { key: "month", today: "2026-12-17", first: "2026-11-20 2026-11-26", last: "2026-12-11 2026-12-17", previous: "2026-10-23 2026-11-19" },
  { key: "year", today: "2026-12-17", first: "2026-01-01 2026-01-31", last: "2026-12-01 2026-12-17", previous: "2025-01-15 2025-12-31" },
  { key: "year", today: "2024-12-31", first: "2024-01-01 2024-01-31", last: "2024-12-01 2024-12-31", previous: "2022-12-31 2023-12-31" },
  { key: "year", today: "2024-02-29", first: "2023-03-01 2023-03-31", last: "2024-02-01 2024-02-29", previous: "2022-02-28 2023-02-28" },
  { key: "year", today: "2025-01-01", first: "2024-02-01 2024-02-29", last: "2025-01-01 2025-01-01", previous: "2023-03-02 2024-01-31" },
] as const)("the $key up to $today is compared with as many days before it", ({ key, today, first, last, previous }) => {
  const plan = planCollectionsPeriod(key, today);
  // The first and last bucket and the earlier window are enough here; the sum of days below covers
  // the buckets in between.
  const written = [plan.buckets[0]!, plan.buckets.at(-1)!, plan.previous].map(({ from, to }) => `${from} ${to}`);
  expect(written).toEqual([first, last, previous]);
  // No day is left out or counted twice.
  expect(plan.buckets.reduce((days, { from, to }) => days + daysBetween(from, to), 0)).toBe(daysBetween(plan.buckets[0]!.from, today));
  expect(plan.axis).toHaveLength(plan.buckets.length);
});

/**
 * The method is null unless given, as only the figures by method need it.
 */
const row = (metric: string, currency: string, amountMinor: number, method: string | null = null) => ({ metric, currency, amountMinor, method });
const report = (payments: boolean, ...rows: ReturnType<typeof row>[]) => ({ access: { payments }, rows });

test("only collected money of the gym's currency counts, and a missing report gives no total at all", () => {
  // Two buckets instead of seven keep the case short. Their dates are no real dates, which does no
  // harm because the totals use only the number of buckets.
  const plan = {
    ...planCollectionsPeriod("week", "2026-12-17"),
    buckets: [
      { from: "a", to: "a" },
      { from: "b", to: "b" },
    ],
  };
  // The 5 in USD must not reach previousMinor, which stays at 40.
  const before = report(true, row("collected", "USD", 5), row("collected", "INR", 40));
  const buckets = [report(true, row("collected", "INR", 50), row("pending_reports", "INR", 7)), report(true)];
  // The second report is there but has no rows, so its point is 0. The 7 in pending_reports is not
  // counted.
  expect(collectionsTotals(plan, buckets, before, "INR")).toEqual({ points: [50, 0], totalMinor: 50, previousMinor: 40 });
  expect([hasOtherCurrencyCollections(before, "INR"), hasOtherCurrencyCollections(buckets[0]!, "INR")]).toEqual([true, false]);
  // One report for two buckets gives null, and so does a missing earlier report.
  expect([collectionsTotals(plan, buckets.slice(1), before, "INR"), collectionsTotals(plan, buckets, undefined, "INR")]).toEqual([null, null]);
  // No reports at all is not a refusal, and one report with access is enough to lift it.
  expect([[], [report(false)], [report(false), report(true)]].map(collectionsAccessDenied)).toEqual([false, true, false]);
});

test.each([
  [50, 0, null],
  [150, 100, 50],
  [9, 8, 13],
  [7, 8, -12],
  [0, 100, -100],
])("%d after %d is a change of %s per cent", (current, previous, percent) => expect(comparePct(current, previous)).toBe(percent));

test("opening balances are never netted, neither kinds nor currencies", () => {
  const totals = [
    { kind: "supplier_advance", currency: "INR", amountMinor: 3, count: 1 },
    { kind: "member_due", currency: "INR", amountMinor: 1, count: 2 },
    { kind: "member_due", currency: "USD", amountMinor: 2, count: 1 },
  ] as const;
  // The parts follow the fixed order of kinds, not that of the input: the supplier advance comes
  // first in totals and last in the line.
  const figures = openingBalanceFigures(totals, (amount, currency) => `${currency} ${amount}`);
  expect(figures).toBe("INR 1 member dues (owed to the gym) · USD 2 member dues (owed to the gym) · INR 3 advances paid to suppliers");
  expect([openingBalanceFigures([], String), openingBalanceRecordCount(totals)]).toEqual(["", 4]);
});

test("the overview lists every currency, and its chart the gym's own by method", () => {
  const rows = [
    row("collected", "USD", 500, "upi"),
    row("collected", "INR", 100, "cash"),
    row("collected", "INR", 300, "upi"),
    row("undated_collections", "INR", 900, "upi"),
    row("outstanding_current", "INR", 700),
  ];
  // Two amounts of one currency, which become a single pending figure of 42.
  const waiting = [
    { currency: "INR", remainingAmountMinor: 40 },
    { currency: "INR", remainingAmountMinor: 2 },
  ];
  // The gym's currency leads although the USD row comes first. Cash 100 and UPI 300 make ₹4.00;
  // the undated 900 is in neither that sum nor the methods.
  expect(readOverviewFigures({ access: { payments: true }, rows, waiting }, "INR")).toEqual({
    collected: expect.stringMatching(/^₹4\.00 · \$5\.00$/),
    pending: [{ currency: "INR", amountMinor: 42 }],
    outstanding: [{ currency: "INR", amountMinor: 700 }],
    byMethod: [
      { label: "UPI", amountMinor: 300 },
      { label: "Cash", amountMinor: 100 },
    ],
  });
  // With access and no rows the figure is a written zero; without access it is null.
  const nothing = (payments: boolean) => readOverviewFigures({ access: { payments }, rows: [], waiting: [] }, "JPY").collected;
  expect([nothing(true), nothing(false)]).toEqual([expect.stringMatching(/0$/), null]);
});
