/*
 * Pins down the rules for the growth figures: whether a change counts as good, how the average is
 * cut and rounded, and how a month gets its name. Each table row is a test of its own, named by
 * its rule or its caption.
 */
import { averageCaption, growthSeries, latestChange, monthLabel } from "./growth-rules";

/**
 * The date and the new members are the same throughout, as neither has a part in the changes
 * tested here.
 */
const month = (activeMemberships: number, lapsedMemberships: number) => ({ month: "2026-12-01", activeMemberships, newMembers: 0, lapsedMemberships });

test.each([
  { rule: "more members are good", id: "covered", months: [month(40, 0), month(43, 0)], change: { text: "+3", isGood: true } },
  { rule: "fewer members are not", id: "covered", months: [month(43, 0), month(40, 0)], change: { text: "\u22123", isGood: false } },
  { rule: "fewer lapses are good", id: "lapsed", months: [month(0, 5), month(0, 2)], change: { text: "\u22123", isGood: true } },
  { rule: "more lapses are not", id: "lapsed", months: [month(0, 2), month(0, 5)], change: { text: "+3", isGood: false } },
  { rule: "as many lapses as before are good", id: "lapsed", months: [month(0, 2), month(0, 2)], change: { text: "no change", isGood: true } },
  { rule: "a first month has nothing before it", id: "covered", months: [month(7, 0)], change: null },
])("$rule", ({ id, months, change }) => expect(latestChange(growthSeries(months, id))).toEqual(change));

// In the third row 49 / 4 is 12.25 and rounds up to 12.3. In the last, the 900 is the seventh
// value from the end and must fall out of the window of six, or the average would be far above 1.
test.each([
  { values: [], caption: "No months to average yet." },
  { values: [1, 2], caption: "2-month average: 1.5" },
  { values: [12, 12, 12, 13], caption: "4-month average: 12.3" },
  { values: [900, 1, 1, 1, 1, 1, 1], caption: "6-month average: 1" },
])("$caption", ({ values, caption }) => expect(averageCaption(values)).toBe(caption));

// A bare year counts as January, and a month that does not exist shows the given text in place of
// a name.
test("months are named by the date's own text", () => {
  expect(["2026-12-01", "2027-01-31", "2027", "2027-13-01"].map(monthLabel)).toEqual(["Dec 26", "Jan 27", "Jan 27", "2027-13-01 27"]);
});
