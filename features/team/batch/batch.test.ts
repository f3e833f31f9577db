/*
 * Checks the batch rules and the run that sends a batch, with a fake send in place of the network.
 * The planning tests pin the order of the pairs and the exact match of scopes. The run tests pin
 * which failures end a batch early and which let it go on. The rest covers the texts and the cases
 * that must not count as refusals.
 */
import { assignmentOf, BRANCHES, MAIN } from "@/features/team/model/assignment.fixture";
import { teamCapabilityOptionsForRole } from "@/features/team/model/permission-tables";
import {
  batchGrantFailure,
  batchGrantKey,
  batchGroupsForRole,
  batchRevokeFailure,
  batchSummaryCopy,
  describeRosterGrant,
  planBatchGrant,
  rosterGrants,
} from "./batch-rules";
import { runBatch } from "./run-batch";

/**
 * Builds an error with a status and a reason in data.error, the place from which the failure
 * functions get it through readFailure.
 */
const because = (status: number, error = "") => ({ status, data: { error } });

test("grants go out capability by capability, without what is held at exactly that scope", () => {
  const assignment = assignmentOf({ staff: [["attendance.check_in", null]] });
  // Two capabilities at two scopes make four pairs. Check-in is held for the whole business only,
  // so one pair is held and check-in at the main branch is still sent.
  const { items, alreadyHeld } = planBatchGrant({ assignment, capabilities: ["attendance.correct", "attendance.check_in"], scopes: [null, MAIN] });
  expect(items.map(batchGrantKey)).toEqual(["attendance.correct@all", `attendance.correct@${MAIN}`, `attendance.check_in@${MAIN}`]);
  expect(alreadyHeld.map(batchGrantKey)).toEqual(["attendance.check_in@all"]);
});

test.each([
  { role: "reception", groups: 2 },
  { role: "admin", groups: 3 },
  { role: "trainer", groups: 0 },
])("several at once can be any that $role may hold, in $groups groups", ({ role, groups }) => {
  const offered = batchGroupsForRole(role).flatMap(({ capabilities }) => capabilities);
  // Sorted on both sides, since the groups have an order of their own. It fails when a role gains
  // a capability that no group offers.
  expect(offered.toSorted()).toEqual(teamCapabilityOptionsForRole(role).toSorted());
  expect(batchGroupsForRole(role)).toHaveLength(groups);
});

test("the roster lists who holds something", () => {
  // The first assignment has no grants and must leave no trace in the list.
  const people = rosterGrants([assignmentOf(), assignmentOf({ displayName: "Asha", staff: [["attendance.check_in", MAIN]] })]);
  expect(people.flatMap(({ grants }) => grants.map((grant) => describeRosterGrant(grant, BRANCHES)))).toEqual(["Asha: Check members in — Main"]);
});

test.each([
  { rule: "a refusal and a lost answer do not end a batch", failures: [because(409), new Error("no answer")], sent: 3 },
  { rule: "a missing right does", failures: [because(403)], sent: 1 },
  { rule: "so does a lost session, named by its code alone", failures: [null, { code: "UNAUTHORIZED" }], sent: 2 },
])("$rule", async ({ failures, sent }) => {
  // A copy, because send takes failures off the front while the last expectation still reads the
  // original list.
  const left = [...failures];
  const send = async () => {
    // Null, or undefined once the list is used up, means that this call succeeds.
    const failure = left.shift();
    if (failure) throw failure;
  };
  const { lines, unsent } = await runBatch({ items: ["a", "b", "c"], lineOf: (key) => ({ key, text: key }), send, failureOf: batchRevokeFailure });
  // The third row succeeds with a, fails with b and stops: two lines, and c is unsent. The failing
  // item gets a line and is not among the unsent.
  expect([lines.length, unsent]).toEqual([sent, ["a", "b", "c"].slice(sent)]);
  expect(lines.map(({ outcome }) => outcome)).toEqual(lines.map((_, index) => (failures[index] ? "refused" : "applied")));
});

test("what was so already is no refusal", () => {
  expect(batchRevokeFailure(because(404, "staff capability grant not found"))).toEqual({ outcome: "already" });
  expect(batchGrantFailure(because(409, "active staff capability grant already exists"))).toEqual({ outcome: "already" });
  expect(batchGrantFailure(because(409, "target branch is deactivated")).copy).toBe("That branch is deactivated. Choose an active branch.");
  expect(batchSummaryCopy({ applied: 2, already: 1, refused: 0, total: 3 }, "revoked")).toBe("2 revoked, 1 already gone (of 3).");
  expect(batchSummaryCopy({ applied: 0, already: 1, refused: 1, total: 2 }, "granted")).toBe("0 granted, 1 already active, 1 refused (of 2).");
});
