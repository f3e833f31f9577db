/*
 * Checks the gym's calendar dates: which day an instant falls on in a zone, what today is, how
 * dates are shifted and counted, and how dates and durations are shown.
 */
import { isKnownTimeZone } from "@/contracts/fields/zone-clock";
import { businessDateOf, businessToday, daysBetween, formatBusinessDate, formatDuration, shiftDate } from "./business-date";

// In India 20:00 UTC is 01:30 of the next day; in New York 03:00 UTC is 22:00 of the day before.
test.each([
  { instant: "2025-12-31T20:00:00Z", timeZone: "Asia/Kolkata", date: "2026-01-01" },
  { instant: "2026-01-01T03:00:00Z", timeZone: "America/New_York", date: "2025-12-31" },
  { instant: "2025-12-31T23:59:59Z", timeZone: "UTC", date: "2025-12-31" },
])("$instant falls on $date in $timeZone", ({ instant, timeZone, date }) => expect(businessDateOf(new Date(instant), timeZone)).toBe(date));

// `businessDateOf` throws where `businessToday` falls back to UTC, so callers with an unchecked
// zone need `safeZone` first.
test("an invented zone is told apart, and dates nothing", () => {
  expect(["UTC", "Asia/Kolkata", "Mars/Olympus", ""].map(isKnownTimeZone)).toEqual([true, true, false, false]);
  expect(() => businessDateOf(0, "Mars/Olympus")).toThrow(RangeError);
});

test("today is the gym's own date, and the UTC date where the zone is unknown", () => {
  // At this instant the year has already turned in India but not in New York or UTC, so a wrong
  // zone shows.
  jest.useFakeTimers({ now: new Date("2026-12-31T20:00:00Z") });
  expect(["Asia/Kolkata", "America/New_York", "Mars/Olympus"].map(businessToday)).toEqual(["2027-01-01", "2026-12-31", "2026-12-31"]);
  jest.useRealTimers();
});

// Each row is checked both ways: the shift must give the date, and the count must give back the
// days, with its sign. 2024 is a leap year, so 29 February lies between.
test.each([
  { from: "2024-02-28", days: 1, to: "2024-02-29" },
  { from: "2024-03-01", days: -1, to: "2024-02-29" },
  { from: "2025-12-31", days: 1, to: "2026-01-01" },
  { from: "2026-03-01", days: 0, to: "2026-03-01" },
])("$from and $days days make $to", ({ from, days, to }) => {
  expect(shiftDate(from, days)).toBe(to);
  expect(daysBetween(from, to)).toBe(days);
});

test("no date is no number of days away", () => expect(daysBetween("2026-03-01", "soon")).toBeNaN());

test("a date is shown as its own day", () => expect(formatBusinessDate("2026-03-01")).toBe("1 Mar 2026"));

// Fractions are floored and negatives become 0. Beside hours the seconds are dropped: 3,661 is 1 h
// and 61 s, shown as 1 h 1 min.
test.each([
  [59.9, "59 s"],
  [60, "1 min"],
  [3_600, "1 h 0 min"],
  [3_661, "1 h 1 min"],
  [-5, "0 s"],
])("%d seconds are shown as %s", (seconds, shown) => expect(formatDuration(seconds)).toBe(shown));
