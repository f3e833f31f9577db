/*
 * Checks what a visit context allows at one branch, starting from a context that grants nothing,
 * and which roles may read visits or see pass notices.
 */
import { arrivalCorrectionAllowed, attendanceCapabilities, canCheckOutAt, correctionsOffered, type VisitContext } from "./attendance-rights";

const NOTHING: VisitContext = {
  assignmentId: "assignment",
  businessTimezone: "UTC",
  canCheckOut: false,
  checkOutBusinessWide: false,
  checkOutBranchIds: [],
  canRecordRetrospective: false,
  retrospectiveBusinessWide: false,
  retrospectiveBranchIds: [],
  canCorrect: false,
  correctBusinessWide: false,
  correctBranchIds: [],
};

// The three results are check-out, arrival correction and offered corrections, in that order. The
// third row sets both scopes but leaves canCorrect off, so nothing is allowed.
test.each([
  { rule: "a right counts at the branches listed", change: { canCheckOut: true, checkOutBranchIds: ["here"] }, allowed: [true, false, false] },
  { rule: "or at every branch", change: { canRecordRetrospective: true, retrospectiveBusinessWide: true }, allowed: [false, true, false] },
  { rule: "and not at all while its flag is off", change: { correctBusinessWide: true, correctBranchIds: ["here"] }, allowed: [false, false, false] },
  { rule: "each of them alone", change: { canCorrect: true, correctBranchIds: ["here"] }, allowed: [false, false, true] },
])("$rule", ({ change, allowed }) => {
  const context = { ...NOTHING, ...change };
  expect([canCheckOutAt(context, "here"), arrivalCorrectionAllowed(context, "here"), correctionsOffered(context, { branchId: "here" })]).toEqual(allowed);
  // Even a right to correct at every branch offers nothing for a visit that is marked as
  // corrected.
  expect(correctionsOffered({ ...context, canCorrect: true, correctBusinessWide: true }, { branchId: "here", corrected: true })).toBe(false);
});

test("pass notices are for owners and administrators", () => {
  // Reception reads visits without the notices; a trainer, or somebody with no role, gets neither.
  const seen = ["owner", "admin", "reception", "trainer", null].map((role) => {
    const { readVisits, seePassNotices } = attendanceCapabilities(role);
    return [readVisits, seePassNotices];
  });
  expect(seen).toEqual([
    [true, true],
    [true, true],
    [true, false],
    [false, false],
    [false, false],
  ]);
});
