/*
 * Runs the save schema for membership plans over one valid monthly plan with small changes laid on
 * top. Most rows compare the complete list of issues, as path and message, so an extra or
 * misplaced issue fails too.
 */
import * as v from "valibot";
import { membershipPlanSaveInput } from "./membership-plans";

const BRANCH = "0f0e0d0c-0b0a-4908-8706-050403020100";
const monthly = { planKind: "monthly", label: "Gold", offered: true, priceMinor: 150_000, requestKey: "key" };
/**
 * One text serves two rows: a selected plan without branches, and a plan for every branch that
 * names one.
 */
const NO_BRANCHES = "branchIds: Choose at least one branch for a selected-branch plan.";

test.each([
  { rule: "without a coverage a plan covers every branch", change: {}, issues: [] },
  { rule: "a plan may be free", change: { priceMinor: 0 }, issues: [] },
  { rule: "a plan or a duration is named", change: { planKind: undefined }, issues: ["planKind: Choose the plan to revise or its duration."] },
  { rule: "a selected plan names a branch", change: { scope: "selected", branchIds: [] }, issues: [NO_BRANCHES] },
  { rule: "one branch named twice is a branch", change: { scope: "selected", branchIds: [BRANCH, BRANCH] }, issues: [] },
  { rule: "a plan for every branch names none", change: { branchIds: [BRANCH] }, issues: [NO_BRANCHES] },
])("$rule", ({ change, issues }) => {
  // A change of `planKind: undefined` overrides the base value, which the optional field reads as
  // absent.
  const result = v.safeParse(membershipPlanSaveInput, { ...monthly, ...change });
  expect((result.issues ?? []).map((issue) => `${v.getDotPath(issue)}: ${issue.message}`)).toEqual(issues);
});

test("the coverage that was left out reads as every branch", () => {
  expect(v.parse(membershipPlanSaveInput, monthly).scope).toBe("all");
});
