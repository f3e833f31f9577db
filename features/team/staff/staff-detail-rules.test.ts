/*
 * Pins down the rules for moving and ending an assignment on fixture people, without rendering or
 * sending anything. The move tests follow which grants travel and how that shapes the attempt's
 * identity; the others cover the typed name, the reason's length and the sentences shown for
 * failures.
 */
import { assignmentOf, MAIN, SECOND } from "@/features/team/model/assignment.fixture";
import {
  assignmentMoveAttemptEntity,
  endAssignmentConfirmed,
  endAssignmentReason,
  endFailureCopy,
  movedTo,
  moveFailureCopy,
  teamGrantsThatMove,
} from "./staff-detail-rules";

const because = (status: number, error = "") => ({ status, data: { error } });

test("a move is the same as long as it would do the same", () => {
  const assignment = assignmentOf({
    assignmentId: "me",
    staff: [
      ["attendance.check_in", MAIN],
      ["attendance.check_in", null],
    ],
    finance: [["finance.claim.read", MAIN]],
  });
  // Just two of the three grants sit at MAIN. staff-1 covers all branches and stays out, and
  // sorting puts finance-0 ahead of staff-0.
  const entity = assignmentMoveAttemptEntity({ assignment, toBranchId: SECOND });
  expect(entity).toBe(`me:${SECOND}:from:${MAIN}:start:2026-01-05T08:00:00.000Z:grants:finance-0,staff-0`);
  // The home branch and the grant's branch are both null here, yet must not match: nothing moves,
  // and the grant list in the entity is empty.
  const homeless = assignmentOf({ assignmentId: "me", homeBranchId: null, staff: [["attendance.check_in", null]] });
  expect(teamGrantsThatMove(homeless)).toEqual({ staff: [], finance: [] });
  expect(assignmentMoveAttemptEntity({ assignment: homeless, toBranchId: SECOND })).toMatch(/:from:none:start:.*:grants:$/);
});

test("whoever has moved can move on at once, with the grants that came along", () => {
  const staff: Parameters<typeof assignmentOf>[0] = {
    staff: [
      ["attendance.check_in", MAIN],
      ["attendance.check_out", null],
    ],
    finance: [["finance.claim.read", MAIN]],
  };
  const moved = movedTo(assignmentOf(staff), SECOND, [{ id: SECOND, name: "Second", status: "active" }]);
  // The moved person is fed straight back into the grant rule: staff-0 now counts as a home grant
  // at SECOND, staff-1 still does not.
  const { staff: own, finance } = teamGrantsThatMove(moved);
  expect([moved.homeBranchName, own.map(({ id }) => id), finance.map(({ branchName }) => branchName)]).toEqual(["Second", ["staff-0"], ["Second"]]);
});

test("ending takes the exact name, and a reason only where there is one", () => {
  expect(["Divya Menon", " Divya Menon ", "divya menon"].map((typed) => endAssignmentConfirmed(typed, "Divya Menon"))).toEqual([true, true, false]);
  expect(["Rita D'Souza", "Rita D’Souza"].map((typed) => endAssignmentConfirmed(typed, "Rita\u00a0D’Souza"))).toEqual([true, true]);
  // The accent may be one character or two and double spaces count as one, but a missing accent is
  // a different name.
  expect(["Jose\u0301 Rao", "José  Rao", "Jose Rao"].map((typed) => endAssignmentConfirmed(typed, "José Rao"))).toEqual([true, true, false]);
  expect(endAssignmentConfirmed("José Rao", "Jose\u0301  Rao")).toBe(true);
  // Leading blanks go before the cut: two spaces and 600 letters leave 500 letters, not 498.
  expect([endAssignmentReason("  "), endAssignmentReason(`  ${"a".repeat(600)}`)?.length]).toEqual([undefined, 500]);
});

// A reason in the text outranks the status: a 403 that says the assignment has ended does not read
// as forbidden, a bare 403 does. A 503 and no answer at all share the unclear outcome.
test.each([
  {
    failure: because(409, "staff branch move changed; reload the staff member"),
    copy: "This staff member changed since the page loaded. Reload and try again.",
  },
  { failure: because(403, "staff assignment has ended"), copy: "This assignment has ended, so it cannot move." },
  { failure: because(403), copy: "Only the owner can move a staff home branch." },
  { failure: because(401), copy: "Your staff session ended. Sign in again to continue." },
  { failure: because(404), copy: "That record no longer exists. Refresh and retry." },
  { failure: because(409), copy: "Someone else changed this first. Reload and check the latest values." },
  { failure: because(429), copy: "The change was refused. Check the details and try again." },
  { failure: because(503), copy: "May have been saved — check before retrying. Retry sends the same request." },
  { failure: new Error("no answer"), copy: "May have been saved — check before retrying. Retry sends the same request." },
])("a move that fails with $failure reads “$copy”", ({ failure, copy }) => expect(moveFailureCopy(failure)).toBe(copy));

test("an end has reasons of its own", () => {
  expect(endFailureCopy(because(409, "assignment_has_pending_handover"))).toMatch(/^A handover is still waiting/);
  expect(endFailureCopy(because(409, "owner assignment cannot end"))).toMatch(/^The owner assignment cannot end/);
});
