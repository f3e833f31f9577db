/*
 * Checks the rules of the permission model and its tables: who may hold what, which area a key
 * belongs to, how scopes are matched and named, and how grants are counted and sorted. Most cases
 * build their people with assignmentOf, whose generated ids and dates make the expected texts and
 * orders predictable.
 */
import { financeAreaCapabilities } from "@/contracts/team/finance-capability-keys";
import { assignmentOf, BRANCHES, MAIN, SECOND } from "./assignment.fixture";
import {
  assignmentPermissionGroups,
  branchScopeName,
  type FinanceGrantRecord,
  financeHistoryForAssignment,
  grantHistory,
  grantScopeLabel,
  hasActiveTeamGrant,
  homeBranchLabel,
  resolveActiveAssignment,
  teamGrantTargets,
  teamRoleLabel,
} from "./permission-model";
import {
  announcementAccessForRole,
  canHoldFinanceCapabilities,
  financePermissionArea,
  financePermissionAreaOrder,
  teamCapabilityLabel,
  teamCapabilityOptionsForRole,
  teamCapabilityOrder,
  teamPermissionArea,
} from "./permission-tables";

test.each([
  { role: "owner", staff: 8, finance: true, access: "always" },
  { role: "admin", staff: 8, finance: true, access: "always" },
  { role: "reception", staff: 7, finance: false, access: "toggle" },
  { role: "trainer", staff: 0, finance: false, access: "none" },
])("$role may hold $staff attendance powers", ({ role, staff, finance, access }) => {
  // Expects the powers of a role to be the first ones of the common order. Reception holds seven
  // of eight, so the one it lacks has to stand last; a power added elsewhere in the order can
  // break this.
  expect(teamCapabilityOptionsForRole(role)).toEqual(teamCapabilityOrder.slice(0, staff));
  expect(canHoldFinanceCapabilities(role)).toBe(finance);
  expect(announcementAccessForRole(role)).toBe(access);
});

test("a power belongs to the area that its key names, also one that only a newer server knows", () => {
  // Sends the keys of an area back through the lookup. The set folds equal answers into one, so a
  // single stray key, or an area without keys, fails the test.
  for (const area of financePermissionAreaOrder) expect([...new Set(financeAreaCapabilities[area].map(financePermissionArea))]).toEqual([area]);
  expect(financePermissionArea("finance.new_thing")).toBe("Receiving accounts");
  // "measurements" has no dot and still finds its area, because that beginning is listed without
  // one. "x" matches nothing and falls to "Other".
  expect(["branch.x", "receiving_accounts.x", "measurements", "x"].map(teamPermissionArea)).toEqual(["Attendance", "Finance", "Measurements", "Other"]);
  expect(teamCapabilityLabel("attendance.new_thing")).toBe("attendance.new_thing");
});

test("a grant for all branches and one for a branch are different scopes", () => {
  const everywhere = assignmentOf({ staff: [["attendance.check_in", null]] });
  expect(hasActiveTeamGrant(everywhere, "attendance.check_in", null)).toBe(true);
  expect(hasActiveTeamGrant(everywhere, "attendance.check_in", MAIN)).toBe(false);
  // The last id is in no branch list, so its short form is shown: without dashes it is
  // "abcdef0123", cut to eight characters "abcdef01".
  expect([null, SECOND, "ab-cd-ef-01-23"].map((id) => branchScopeName(id, BRANCHES))).toEqual(["All branches", "Second", "Branch abcdef01"]);
  expect(grantScopeLabel({ branchId: MAIN, branchName: null })).toBe("Branch 11111111");
  expect(homeBranchLabel({ homeBranchId: null, homeBranchName: null })).toBe("Not set");
  expect(homeBranchLabel({ homeBranchId: MAIN, homeBranchName: null })).toBe("Branch 11111111");
});

test("only people at work other than the owner can be granted something", () => {
  // The fixture gives everybody the same assignment id, so two of them get their own to be told
  // apart in the lookups below.
  const [owner, ended, active] = [assignmentOf({ role: "owner", assignmentId: "a" }), assignmentOf({ status: "ended", assignmentId: "b" }), assignmentOf()];
  expect(teamGrantTargets([owner, ended, active])).toEqual([active]);
  // The id matches, but the work has ended. The owner in the next line is found, although
  // teamGrantTargets leaves owners out.
  expect(resolveActiveAssignment([owner, ended, active], "b")).toBeNull();
  expect(resolveActiveAssignment([owner, ended, active], "a")).toBe(owner);
});

test("the summary counts grants and scopes by area", () => {
  // Reads the type from the function's parameter, as the fixture does not export it.
  const summaries = (fields: Parameters<typeof assignmentOf>[0]) => assignmentPermissionGroups(assignmentOf(fields)).map(({ summary }) => summary);
  expect(summaries({})).toEqual([]);
  expect(summaries({ finance: [["finance.claim.read", MAIN]] })).toEqual(["Finance · 1 permission · 1 branch"]);
  // The same power for two scopes counts as two permissions. The scopes are null, null and MAIN,
  // which makes two branches.
  expect(
    summaries({
      staff: [
        ["attendance.check_in", null],
        ["access.trial.grant", null],
        ["attendance.check_in", MAIN],
      ],
    }),
  ).toEqual(["Attendance · 3 permissions · 2 branches"]);
  expect(teamRoleLabel("front_desk lead")).toBe("Front Desk Lead");
});

test("histories begin with what is in force, then the newest", () => {
  const held = assignmentOf({
    staff: [
      ["attendance.check_in", null],
      ["attendance.correct", MAIN],
    ],
  });
  // staff-1 is dated February and staff-0 January, so the newer one leads.
  expect(grantHistory(held).map(({ id, scope }) => `${id} ${scope}`)).toEqual(["staff-1 Main", "staff-0 All branches"]);
  // Holds only the fields that the function reads, hence the cast. Year and month are enough,
  // because the dates are compared as text.
  const record = (id: string, status: string, grantedAt: string, assignmentId = "one") => ({ id, status, grantedAt, assignmentId }) as FinanceGrantRecord;
  const grants = [
    record("a", "revoked", "2026-05"),
    record("b", "active", "2026-01"),
    record("c", "active", "2026-02"),
    record("d", "active", "2026-03", "other"),
  ];
  // "a" is the newest but revoked, so it follows both active ones; "d" belongs to another
  // assignment.
  expect(financeHistoryForAssignment(grants, "one").map(({ id }) => id)).toEqual(["c", "b", "a"]);
});
