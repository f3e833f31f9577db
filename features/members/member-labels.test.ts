/*
 * Checks the wording and ordering helpers for members with fixed inputs. Day counts start from one
 * fixed day, so the results do not depend on when the tests run.
 */
import { branchScopeLabel, describeMemberPass, dialablePhone, mailLink, sortPeriods, timeLeftLabel, visitDurationLabel } from "./member-labels";

/**
 * The last Sunday of March, when the clocks go forward in much of Europe: midnight to midnight is
 * 23 hours there, and hours divided by 24 and rounded down would give 0 days, not 1.
 */
const TODAY = "2031-03-30";

// An undefined label means that the function returned null. The ended period has a last day still
// to come, so its status alone must silence it.
test.each([
  { rule: "the last valid day", status: "current", startDate: "2031-03-01", lastValidDate: TODAY, label: "Last day" },
  { rule: "a day later", status: "current", startDate: "2031-03-01", lastValidDate: "2031-03-29", label: undefined },
  { rule: "one day left, whatever the clocks do that night", status: "current", startDate: "2031-03-01", lastValidDate: "2031-03-31", label: "1 day left" },
  { rule: "a start tomorrow", status: "scheduled", startDate: "2031-03-31", lastValidDate: "2031-04-30", label: "Starts in 1 day" },
  { rule: "a start today", status: "scheduled", startDate: TODAY, lastValidDate: "2031-04-30", label: undefined },
  { rule: "a last day that is no date", status: "current", startDate: "2031-03-01", lastValidDate: "2031-3", label: undefined },
  { rule: "an ended period", status: "ended", startDate: "2031-03-01", lastValidDate: "2031-04-30", label: undefined },
])("time left: $rule", ({ label, ...period }) => expect(timeLeftLabel(period, TODAY)?.label).toBe(label));

test("a plan names its branches only when it knows them all", () => {
  const nameOf = (id: string) => ({ a: "North", b: "South" })[id];
  // "x" has no name, so one name for two ids falls back to the count. The filter turns the empty
  // text into an empty list, as splitting it gives one empty id.
  expect(["a b", "a x", ""].map((ids) => branchScopeLabel("selected", ids.split(" ").filter(Boolean), nameOf))).toEqual([
    "Selected: North, South",
    "2 selected branches",
    "0 selected branches",
  ]);
});

test("passes, periods, phones and stays are put into words", () => {
  // A cursor means that more events exist, hence "1+" and the plural for a single event in hand.
  expect(describeMemberPass({ events: [{ action: "revoke" }], active: null, nextCursor: "more" })).toEqual({ status: "Revoked", history: "1+ pass events" });
  expect(describeMemberPass({ events: [{ action: "issue" }], active: {}, nextCursor: null })).toEqual({ status: "Active pass", history: "1 pass event" });
  const [b, a, late] = [
    { id: "b", startDate: "2031-01-01" },
    { id: "a", startDate: "2031-01-01" },
    { id: "c", startDate: "2031-02-01" },
  ];
  expect(sortPeriods([b, a, late])).toEqual([late, a, b]);
  // "(1) 2" keeps only "12", one character short of the three needed.
  expect([dialablePhone("(1) 2"), dialablePhone("+91 (22) 55-1"), visitDurationLabel(null)]).toEqual([null, "+9122551", "—"]);
});

test("an e-mail goes to the whole address, whatever is in it", () => {
  // An unencoded "?" or "#" would move the rest of the address into the search or the hash, so
  // both must be empty.
  const link = new URL(mailLink(" asha#1?x=y+z@gym.test "));
  expect([decodeURIComponent(link.pathname), link.search, link.hash]).toEqual(["asha#1?x=y+z@gym.test", "", ""]);
});
