/*
 * Checks the rules in which the inputs for ending an assignment and for moving a branch differ:
 * whether a reason is needed, and whether ids are lower-cased.
 */
import * as v from "valibot";
import { teamStaffEndAssignmentInput, teamStaffMoveBranchInput } from "./team-staff";

const ID = "0f8fad5b-d9cb-469f-a165-70867728950e";
/**
 * A valid move without `expectedFromBranchId`; each case below changes one field of it.
 */
const move = { assignmentId: ID, toBranchId: ID, requestKey: "key", reason: "Closer to home" };

// Two blanks trim to a length of 0, below the minimum of 1, so an optional reason may be absent
// but not blank.
test.each([
  { rule: "an end needs no reason", record: teamStaffEndAssignmentInput, value: { assignmentId: ID }, ok: true },
  { rule: "a reason of blanks is none", record: teamStaffEndAssignmentInput, value: { assignmentId: ID, reason: "  " }, ok: false },
  { rule: "a move needs a reason", record: teamStaffMoveBranchInput, value: { ...move, reason: undefined }, ok: false },
  { rule: "a move may expect that there is no home branch", record: teamStaffMoveBranchInput, value: { ...move, expectedFromBranchId: null }, ok: true },
])("$rule", ({ record, value, ok }) => expect(v.safeParse(record, value).success).toBe(ok));

// The move yields the lower-case id for an upper-case one; the end hands back the text as it came.
test("only a move lower-cases its ids", () => {
  const upper = ID.toUpperCase();
  expect(v.parse(teamStaffMoveBranchInput, { ...move, assignmentId: upper })).toEqual(move);
  expect(v.parse(teamStaffEndAssignmentInput, { assignmentId: upper })).toEqual({ assignmentId: upper });
});
