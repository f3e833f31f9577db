/*
 * Covers the preset ranges, the length limits of both reports, what counts as a calendar day, and
 * the totals by currency.
 */
import { isCollectedByDayRangeValid, isReportDay, isSummaryRangeValid, reportPresets } from "./report-days";
import { totalByCurrency } from "./total-by-currency";

test("the ready-made ranges cross months and leap days", () => {
  expect(reportPresets("2024-03-01").map(({ from, to }) => `${from} ${to}`)).toEqual([
    "2024-03-01 2024-03-01",
    "2024-02-24 2024-03-01",
    "2024-02-01 2024-03-01",
    "2024-03-01 2024-03-01",
  ]);
});

// Both ends count: 2023-01-01 to 2024-01-01 is 366 days, and 2024-01-01 to 2024-04-01 is 92 in a
// leap year.
test.each([
  { check: isSummaryRangeValid, from: "2023-01-01", longest: "2024-01-01", tooLong: "2024-01-02" },
  { check: isCollectedByDayRangeValid, from: "2024-01-01", longest: "2024-04-01", tooLong: "2024-04-02" },
])("$check.name takes one day up to the server's limit", ({ check, from, longest, tooLong }) => {
  // In turn: a single day, the longest range, one day more, an end before the start, and a month
  // that does not exist.
  expect([from, longest, tooLong, "2022-12-31", "2024-13-01"].map((to) => check(from, to))).toEqual([true, true, false, false, false]);
});

test("a report day is a real day of the calendar", () => {
  expect(["2024-02-29", "0001-01-01", "2023-02-29", "0000-01-01", "2024-1-01", "2024-01-01T00:00"].map(isReportDay)).toEqual([
    true,
    true,
    false,
    false,
    false,
    false,
  ]);
});

test("totals keep each currency apart, and count a row without a metric", () => {
  const rows = [
    { currency: "USD", amountMinor: 5, metric: "collected" },
    { currency: "INR", amountMinor: 7, metric: "pending_reports" },
    { currency: "INR", amountMinor: 1 },
    { currency: "INR", amountMinor: 2, metric: "collected" },
  ];
  // The pending 7 is left out and the row without a metric stays, so INR is 1 + 2 = 3. INR comes
  // first although USD was met first.
  expect(totalByCurrency(rows, ["collected"])).toEqual([
    { currency: "INR", amountMinor: 3 },
    { currency: "USD", amountMinor: 5 },
  ]);
  expect(totalByCurrency(rows)[0]).toEqual({ currency: "INR", amountMinor: 10 });
});
