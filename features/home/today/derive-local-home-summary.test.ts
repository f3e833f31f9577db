/*
 * Checks how visits are assigned to the gym's date and totalled by basis and by branch.
 */
import { deriveLocalHomeSummary, type LocalHomeFacts } from "./derive-local-home-summary";

const NOTHING: LocalHomeFacts = {
  businessDate: "2031-03-02",
  timezone: "Asia/Kolkata",
  members: { active: 2, archived: 0 },
  periods: { current: 1, expiringSoon: 0 },
  visits: [],
  branches: [{ id: "north", name: "North" }],
};

const visit = (memberId: string, arrivedAt: string, admissionBasis = "", branchId = "north") => ({
  memberId,
  branchId,
  arrivedAt,
  admissionBasis,
});

// Midnight in Kolkata is 18:30 UTC, so the visit at 18:29:59Z still belongs to 1 March and drops
// out. Three remain, from two members. One of them has neither basis and counts in the total
// alone. The branch "closed" is missing from the list but keeps its row.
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
