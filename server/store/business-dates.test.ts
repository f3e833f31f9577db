/*
 * Checks where days begin and end in zones that change their clocks, and how month steps treat
 * short months.
 */
import { businessDateAt, dayOfLaterMonth, endOfDay, startOfDay } from "./business-dates";

test.each([
  { rule: "a zone with a half hour", zone: "Asia/Kolkata", date: "2031-03-01", start: "2031-02-28T18:30:00.000Z", hours: 24 },
  { rule: "the day on which clocks go forward", zone: "Europe/Berlin", date: "2026-03-29", start: "2026-03-28T23:00:00.000Z", hours: 23 },
  { rule: "the day on which clocks go back", zone: "America/New_York", date: "2026-11-01", start: "2026-11-01T04:00:00.000Z", hours: 25 },
  { rule: "a day that begins at one, because midnight is skipped", zone: "Africa/Cairo", date: "2026-04-24", start: "2026-04-23T22:00:00.000Z", hours: 23 },
  { rule: "a day whose first hour comes twice the evening before", zone: "Africa/Cairo", date: "2026-10-30", start: "2026-10-29T22:00:00.000Z", hours: 24 },
])("$rule begins and ends where its instants do", ({ zone, date, start, hours }) => {
  const [first, last] = [startOfDay(date, zone), endOfDay(date, zone)];
  expect(new Date(first).toISOString()).toBe(start);
  // endOfDay is the last millisecond inside the day, so one is added to get whole hours.
  expect((last + 1 - first) / 3_600_000).toBe(hours);
  // The instants just outside must belong to other days, which rules out gaps and overlaps.
  expect([first - 1, first, last, last + 1].map((instant) => businessDateAt(instant, zone) === date)).toEqual([false, true, true, false]);
});

// The wanted day is passed separately, so day 31 returns in March after a February of 28 days.
// Year 0026 would become 1926 if it went through Date.UTC as a number.
test.each([
  ["2026-01-31", 1, 31, "2026-02-28"],
  ["2026-02-28", 1, 31, "2026-03-31"],
  ["2027-11-30", 3, 30, "2028-02-29"],
  ["2026-12-15", 12, 15, "2027-12-15"],
  ["0026-03-01", 1, 1, "0026-04-01"],
])("from %s, %i months on, day %i is %s", (date, months, day, expected) => expect(dayOfLaterMonth(date, months, day)).toBe(expected));
