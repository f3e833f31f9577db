/*
 * Pins how failed writes become refusals and texts, which names are accepted and which branches
 * can take members.
 */
import { branchDeactivationFailureCopy, branchMoveTargets, branchNameError, branchWriteRefusal, type ManagedBranch } from "./branch-rules";

/**
 * Builds a failure as an HTTP answer carries it, with the reason in `data.error`. Without a
 * reason, the status alone has to decide.
 */
const because = (status: number, error = "") => ({ status, data: { error } });

// The 403 with "branch not found" shows a known reason outranking its status; the 409 with an
// unknown reason falls through to "other".
test.each([
  { failure: because(409, "branch name already exists"), refusal: "name-taken" },
  { failure: because(403, "branch not found"), refusal: "not-found" },
  { failure: because(403), refusal: "forbidden" },
  { failure: { code: "BAD_REQUEST" }, refusal: "invalid" },
  { failure: { code: "FORBIDDEN" }, refusal: "forbidden" },
  { failure: because(409, "something new"), refusal: "other" },
])("a write that fails with $failure is refused as $refusal", ({ failure, refusal }) => expect(branchWriteRefusal(failure)).toBe(refusal));

test("a reason counts before the status, and an unknown one not at all", () => {
  expect(branchDeactivationFailureCopy(because(403, "last_active_branch"))).toMatch(/^At least one active branch must remain\./);
  expect(branchDeactivationFailureCopy(because(403, "something new"))).toBe("Only the owner can change branch availability.");
  expect(branchDeactivationFailureCopy(because(409))).toBe("The branch could not be changed. Try again.");
});

test("a name counts without its outer blanks; members move to other active branches", () => {
  // The middle name is 122 characters as typed but 120 once trimmed, so it passes.
  expect(["  ", ` ${"a".repeat(120)} `, "a".repeat(121)].map(branchNameError)).toEqual(["Enter a branch name.", null, "Use 120 characters or fewer."]);
  // The cast allows a branch with just the two fields that the filter reads.
  const branch = (id: string, status = "active") => ({ id, status }) as ManagedBranch;
  expect(branchMoveTargets([branch("a"), branch("b", "deactivated"), branch("c")], "a")).toEqual([branch("c")]);
});
