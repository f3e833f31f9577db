import { deriveLocalHomeSummary, type LocalHomeFacts } from "./derive-local-home-summary";

const NOTHING: LocalHomeFacts = {
  businessDate: "2031-03-02",
  timezone: "Asia/Kolkata",
  members: [],
  periods: [],
  visits: [],
  branches: [{ id: "north", name: "North" }],
};

const member = (id: string, status = "active") => ({ id, status });
const period = (memberId: string, lastValidDate: string, status = "current") => ({ id: `${memberId}-${lastValidDate}`, memberId, status, lastValidDate });
const visit = (memberId: string, arrivedAt: string, admissionBasis = "", branchId = "north") => ({
  id: `${memberId}-${arrivedAt}`,
  memberId,
  branchId,
  arrivedAt,
  admissionBasis,
});

test.each<{ rule: string; periods: LocalHomeFacts["periods"]; current: number; expiring: number }>([
  { rule: "of two current periods the later end counts", periods: [period("a", "2031-03-03"), period("a", "2031-06-30")], current: 1, expiring: 0 },
  { rule: "the last valid day itself is expiring", periods: [period("a", "2031-03-02")], current: 1, expiring: 1 },
  { rule: "seven days ahead is expiring, eight is not", periods: [period("a", "2031-03-09"), period("b", "2031-03-10")], current: 2, expiring: 1 },
  { rule: "a period still called current after its end is not expiring", periods: [period("a", "2031-03-01")], current: 1, expiring: 0 },
  { rule: "an archived member's period counts nowhere", periods: [period("gone", "2031-03-03")], current: 0, expiring: 0 },
  {
    rule: "scheduled and ended periods are no current ones",
    periods: [period("a", "2031-03-03", "scheduled"), period("b", "2031-03-03", "ended")],
    current: 0,
    expiring: 0,
  },
])("$rule", ({ periods, current, expiring }) => {
  const members = [member("a"), member("b", ""), member("gone", "archived")];
  const summary = deriveLocalHomeSummary({ ...NOTHING, members, periods });
  expect(summary.members).toEqual({ active: 2, archived: 1 });
  expect(summary.periods).toEqual({ activeWithCurrentPeriod: current, activeWithoutCurrentPeriod: 2 - current, expiringSoon: expiring });
});

test("visits count on the gym's own date, those that wait to be sent too", () => {
  const visits = [
    visit("a", "2031-03-01T18:29:59Z", "covered"),
    visit("a", "2031-03-01T18:30:00Z", "covered"),
    visit("a", "2031-03-02T04:00:00Z"),
    visit("b", "2031-03-02T05:00:00Z", "no_current_period", "closed"),
  ];
  expect(deriveLocalHomeSummary({ ...NOTHING, visits }).visitsToday).toEqual({
    total: 3,
    distinctMembers: 2,
    covered: 1,
    noCurrentPeriod: 1,
    byBranch: [
      { branchId: "north", branchName: "North", total: 2 },
      { branchId: "closed", branchName: "Branch unavailable", total: 1 },
    ],
  });
});
