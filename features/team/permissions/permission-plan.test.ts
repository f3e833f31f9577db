/*
 * Pins down how staged edits become a plan, in which order its steps run and how plan and results
 * are worded. The tests build edits by toggling or by hand, run them through buildPermissionPlan
 * against a fixture assignment, and compare the calls, the skipped edits and their texts. The last
 * two tests need no plan: they cover how a failed write is sorted into an outcome and how the
 * outcome counts are summed up in a sentence.
 */
import { assignmentOf, BRANCHES, MAIN, SECOND } from "@/features/team/model/assignment.fixture";
import {
  applyItemsForPlan,
  buildPermissionPlan,
  emptyPendingEdits,
  type PendingAdd,
  type PendingEdits,
  type PendingRevoke,
  pendingEditCount,
  togglePendingFinanceAdd,
  togglePendingRevoke,
  togglePendingStaffAdd,
} from "./permission-plan";
import {
  applyItemDescription,
  applyItemKey,
  grantFailureOutcome,
  groupPlannedCalls,
  permissionResultsSummary,
  planSkipNotices,
  revokeFailureOutcome,
} from "./permission-texts";

const checkIn = (branchId: string | null): PendingAdd => ({ kind: "staff", capability: "attendance.check_in", branchId });
const readClaims = (branchId: string | null): PendingAdd => ({ kind: "finance", capability: "finance.claim.read", branchId });
/**
 * Spreads the add, so the removal has the same kind, capability and scope and can cancel out
 * against that add.
 */
const revoke = (grantId: string, add: PendingAdd): PendingRevoke => ({ ...add, grantId });
const off = { measurement: false, announcement: false };

/**
 * The removals below name staff-0 and finance-0. These must be the ids the fixture gives to the
 * first grant of each kind, otherwise the plan would count the removals as stale.
 */
const holder = assignmentOf({ role: "admin", staff: [["attendance.check_in", MAIN]], finance: [["finance.claim.read", null]] });

test("removals go out before grants, staff before finance, and the switches last", () => {
  // Against two switches that are off, measurement true is a change and announcement false is
  // none, so a single switch step is expected.
  let edits: PendingEdits = { ...emptyPendingEdits, measurement: true, announcement: false };
  // Staged in a mixed order; the expected steps come out sorted all the same.
  edits = togglePendingFinanceAdd(edits, readClaims(SECOND));
  edits = togglePendingRevoke(edits, revoke("staff-0", checkIn(MAIN)));
  edits = togglePendingStaffAdd(edits, checkIn(null));
  edits = togglePendingRevoke(edits, revoke("finance-0", readClaims(null)));
  const plan = buildPermissionPlan(holder, edits);
  const items = applyItemsForPlan(plan, edits, off);
  expect(items.map(applyItemKey)).toEqual([
    "revoke-staff:staff-0",
    "revoke-finance:finance-0",
    "grant-staff:attendance.check_in@all",
    `grant-finance:finance.claim.read@${SECOND}`,
    "measurement:true",
  ]);
  expect(items.map((item) => applyItemDescription(item, BRANCHES)).slice(2)).toEqual([
    "Check members in — All branches",
    "Read expense claims — Second",
    "Measurements",
  ]);
  // One add and one removal of each kind make four, and the measurement switch makes five.
  expect(pendingEditCount(edits, off)).toBe(5);
  // Reversing the calls leaves the groups as they are, since the area order is fixed and adds are
  // kept apart from removals.
  expect(groupPlannedCalls(plan.calls.toReversed(), BRANCHES)).toEqual([
    { area: "Attendance", adds: ["Check members in — All branches"], removes: ["Check members in — Main"] },
    { area: "Finance", adds: ["Read expense claims — Second"], removes: ["Read expense claims — All branches"] },
  ]);
});

test("the same tick twice leaves nothing staged; another scope is another tick", () => {
  const twice = togglePendingStaffAdd(togglePendingStaffAdd(emptyPendingEdits, checkIn(MAIN)), checkIn(MAIN));
  expect(twice).toEqual(emptyPendingEdits);
  // The key contains the scope, so Main and all branches are two separate adds.
  expect(togglePendingStaffAdd(togglePendingStaffAdd(emptyPendingEdits, checkIn(MAIN)), checkIn(null)).staffAdds).toHaveLength(2);
});

test("what the gym changed meanwhile needs no call and is named", () => {
  const edits: PendingEdits = {
    ...emptyPendingEdits,
    staffAdds: [checkIn(MAIN)],
    financeAdds: [readClaims(null)],
    staffRevokes: [revoke("staff-0", checkIn(MAIN)), revoke("gone", checkIn(SECOND))],
  };
  // The add at Main cancels against the removal of staff-0, the finance add is held already, and
  // the id "gone" matches no held grant. Nothing remains to be sent.
  const plan = buildPermissionPlan(holder, edits);
  expect(plan.calls).toEqual([]);
  expect(planSkipNotices(plan, BRANCHES)).toEqual([
    "Already in place: Read expense claims — All branches.",
    "Cancelled out (remove + add the same scope): Check members in — Main.",
    "Already gone: Check members in — Second.",
  ]);
});

test("an add takes back one removal of its scope, not two", () => {
  const held = assignmentOf({
    staff: [
      ["attendance.check_in", MAIN],
      ["attendance.check_in", MAIN],
    ],
  });
  const staffRevokes = [revoke("staff-0", checkIn(MAIN)), revoke("staff-1", checkIn(MAIN))];
  const { calls } = buildPermissionPlan(held, { ...emptyPendingEdits, staffAdds: [checkIn(MAIN)], staffRevokes });
  // The add pairs with the first match, staff-0, so the removal of staff-1 still goes out.
  expect(calls).toMatchObject([{ action: "revoke-staff", grantId: "staff-1" }]);
});

test("powers above the role vanish from the plan", () => {
  const staffAdds: PendingAdd[] = [{ kind: "staff", capability: "branch.checkin_settings.manage", branchId: null }];
  const plan = buildPermissionPlan(assignmentOf(), { ...emptyPendingEdits, staffAdds, financeAdds: [readClaims(null)] });
  // The fixture's default role may hold neither power. Such adds are dropped without a trace: none
  // of the four lists names them.
  expect(plan).toEqual({ calls: [], alreadyHeld: [], cancelledPairs: [], staleRevokes: [] });
});

/**
 * Has the form of a failed answer: a status, and the server's reason in data.error.
 */
const because = (status: number, error = "") => ({ status, data: { error } });

// A known reason outranks the status: the 502 row counts as "already" for a removal, though for a
// grant the same failure is "unknown". A reason also counts for its own direction alone, so "not
// found" is a refusal when granting.
test.each([
  { failure: because(409, "active finance capability grant already exists"), grant: "already", revoked: "refused" },
  { failure: because(404, "staff capability grant not found"), grant: "refused", revoked: "already" },
  { failure: because(502, "finance capability grant is already revoked"), grant: "unknown", revoked: "already" },
  { failure: because(403), grant: "refused", revoked: "refused" },
  { failure: because(429), grant: "refused", revoked: "refused" },
  { failure: because(408), grant: "unknown", revoked: "unknown" },
  { failure: new Error("no answer"), grant: "unknown", revoked: "unknown" },
])("$failure of a grant is $grant, of a removal $revoked", ({ failure, grant, revoked }) => {
  expect([grantFailureOutcome(failure), revokeFailureOutcome(failure)]).toEqual([grant, revoked]);
});

test("the summary names what there is", () => {
  // The applied count is named even at zero; the other counts are left out when they are zero.
  expect(permissionResultsSummary({ applied: 0, already: 0, unknown: 0, refused: 1 })).toBe("0 applied, 1 refused.");
  expect(permissionResultsSummary({ applied: 2, already: 1, unknown: 3, refused: 1 })).toBe("2 applied, 1 already in place, 3 not confirmed, 1 refused.");
});
