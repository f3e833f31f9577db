/*
 * Pins down the attendance rules at their edges: the twelve-hour limit, midnight in the gym's
 * zone, unreadable times, unknown zones and full lists. Times are fixed and mostly in UTC, while
 * the gym's day follows a zone five and a half hours ahead, so the expected days and hours differ
 * from those written in the timestamps.
 */
import { isCoveredBasis } from "./attendance-labels";
import {
  arrivalStats,
  attendanceDayLabel,
  combineHourlyArrivals,
  filterArrivals,
  hourlyCounts,
  isRecentArrival,
  isStillInside,
  latestArrivals,
  logCountLine,
  previousWeek,
  stepDate,
} from "./attendance-rules";

/**
 * Now is 21:30 in the gym, whose day began at 18:30Z on 4 January; twelve hours back is 04:00Z.
 */
const DAY = { businessDate: "2025-01-05", timezone: "Asia/Kolkata", now: "2025-01-05T16:00:00Z" };
const visit = (arrivedAt: string, more: object = {}) => ({ arrivedAt, checkedOutAt: null, admissionBasis: "covered" as const, ...more });

test.each([
  { rule: "an open visit younger than twelve hours is inside", seen: visit("2025-01-05T04:00:01Z"), inside: true },
  { rule: "one of exactly twelve hours is not", seen: visit("2025-01-05T04:00:00Z"), inside: false },
  { rule: "one of the day before in the gym's zone is not", seen: visit("2025-01-04T18:29:59Z"), inside: false },
  { rule: "a checked-out visit is not", seen: visit("2025-01-05T15:00:00Z", { checkedOutAt: "2025-01-05T15:30:00Z" }), inside: false },
  { rule: "an unreadable arrival counts as inside", seen: visit("soon"), inside: true },
])("$rule", ({ seen, inside }) => expect(isStillInside(seen, DAY)).toBe(inside));

test("without a day's context every open visit is inside", () => expect(isStillInside(visit("2020-01-01T00:00:00Z"))).toBe(true));

test("past midnight an arrival is recent until it is twelve hours old", () => {
  // 18:30Z is midnight in Kolkata: the first arrival is one second old though of the day before,
  // the second exactly twelve hours, which no longer counts.
  expect(["2025-01-04T18:29:59Z", "2025-01-04T06:30:00Z"].map((arrivedAt) => isRecentArrival(arrivedAt, "2025-01-04T18:30:00Z"))).toEqual([true, false]);
});

test("a zone that this device does not know counts as UTC", () => {
  expect(isStillInside(visit("2025-01-05T15:00:00Z"), { ...DAY, timezone: "Mars/Base" })).toBe(true);
});

test("the day's figures leave out invalid visits and open stays", () => {
  const visits = [
    visit("2025-01-05T10:00:00Z", { durationSeconds: 10, checkedOutAt: "2025-01-05T10:00:10Z" }),
    visit("2025-01-05T11:00:00Z", { durationSeconds: 11, checkedOutAt: "2025-01-05T11:00:11Z", admissionBasis: "no_current_period" }),
    visit("2025-01-05T12:00:00Z"),
    visit("2025-01-05T13:00:00Z", { invalid: true, durationSeconds: 9000 }),
  ];
  // The average is (10 + 11) / 2 = 10.5, rounded to 11; the open visit adds no stay and the
  // invalid 9000 seconds stay out.
  expect(arrivalStats(visits, isCoveredBasis, DAY)).toEqual({ arrivals: 3, inside: 1, averageStaySeconds: 11, uncovered: 1 });
  expect(arrivalStats([], isCoveredBasis, DAY).averageStaySeconds).toBeNull();
  expect(filterArrivals(visits, "all", DAY)).toEqual(visits.slice(0, 3));
  expect(filterArrivals(visits, "inside", DAY)).toEqual([visits[2]]);
  expect(filterArrivals(visits, "uncovered", DAY)).toEqual([visits[1]]);
  expect(latestArrivals(visits, 1)).toEqual([visits[0]]);
  // A negative count is raised to zero first, as slice(0, -1) would return all but the last visit.
  expect(latestArrivals(visits, -1)).toEqual([]);
});

test("hours follow the gym's clock, and a full list is told", () => {
  // In Kolkata these are 23:59:59 and 00:00:00, so one second parts hour 23 from hour 0; "soon"
  // falls in no hour, which leaves a sum of 2.
  const midnight = hourlyCounts([visit("2025-01-05T18:29:59Z"), visit("2025-01-05T18:30:00Z"), visit("soon")], "Asia/Kolkata");
  expect([midnight[23], midnight[0], midnight.reduce((sum, count) => sum + count)]).toEqual([1, 1, 2]);
  expect(hourlyCounts([visit("2025-01-05T18:30:00Z")], "Mars/Base")[18]).toBe(1);
  const full = Array.from({ length: 200 }, (_, index) => visit("2025-01-05T10:00:00Z", { invalid: index === 0 }));
  // The total skips the invalid visit, but capped goes by the raw length of 200.
  expect(combineHourlyArrivals([{ visits: full }], "UTC")).toMatchObject({ total: 199, capped: true });
  expect(combineHourlyArrivals([{ visits: full.slice(1) }, { visits: [] }], "UTC")).toMatchObject({ total: 199, capped: false });
});

test("days step up to today, and are named", () => {
  expect([stepDate("2025-01-05", 1, "2025-01-05"), stepDate("2025-03-01", -1, "2025-03-05")]).toEqual(["2025-01-05", "2025-02-28"]);
  // 2024 has a 29 February, so a week before 6 March is the 28th, not the 27th.
  expect([previousWeek("2024-03-06"), previousWeek("2025-01-03")]).toEqual(["2024-02-28", "2024-12-27"]);
  expect([attendanceDayLabel("2025-01-05", "2025-01-05"), attendanceDayLabel("2025-01-04", "2025-01-05")]).toEqual(["Today", "4 Jan 2025"]);
  expect(logCountLine(0, "2025-01-05", "2025-01-05")).toBe("Today · 0 arrivals, newest first, up to 200 rows");
});
