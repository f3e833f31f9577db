/*
 * Holds the branch rules that need no screen and no request: checking a name, choosing where
 * members can move, and wording a failed write. A failure becomes a key first and a text second,
 * with one table for names and moves and another for closing and reopening. In both, the server's
 * reason is tried first and the general kind of failure only after that.
 */
import type { InferOutput } from "valibot";
import { readFailure } from "@/api/read-failure";
import type { RefusalOf } from "@/contracts/contract";
import { NAME_MAX_LENGTH, typedName } from "@/contracts/fields/typed-texts";
import type { branchAdminOutput } from "@/contracts/gym/branches";

/**
 * Derived from the contract's schema, so a change of the server's answer shows up as type errors
 * wherever a branch is used.
 */
export type ManagedBranch = InferOutput<typeof branchAdminOutput>;

/** Null for a name that the server takes. */
export function branchNameError(typed: string): string | null {
  // Measures the name without its outer blanks: two blanks give length 0 and count as no name at
  // all.
  const { length } = typedName(typed);
  if (length === 0) return "Enter a branch name.";
  return length > NAME_MAX_LENGTH ? `Use ${NAME_MAX_LENGTH} characters or fewer.` : null;
}

/**
 * Keeps the order of the list, so the first entry can serve as a default. Empty when no other
 * branch is active.
 */
export function branchMoveTargets(branches: readonly ManagedBranch[], sourceBranchId: string): ManagedBranch[] {
  return branches.filter(({ id, status }) => status === "active" && id !== sourceBranchId);
}

export function countedMembers(count: number): string {
  return `${count} ${count === 1 ? "member" : "members"}`;
}

/**
 * The keys define which refusals exist, because `branchWriteRefusal` takes its return type from
 * them. A new refusal needs its text here before it compiles.
 */
export const branchWriteRefusalCopy = {
  "name-taken": "A branch with that name already exists. Choose a different name.",
  "different-target": "Choose a different target branch.",
  "not-found": "The source or target branch no longer exists. Refresh the branch list.",
  "target-deactivated": "The target branch is deactivated. Choose an active branch.",
  "no-active-members": "There are no members on roll at this branch. Refresh the branch list.",
  forbidden: "Only the owner can change branches.",
  invalid: "Use a branch name between 1 and 120 characters and choose a valid branch.",
  other: "The branch change could not be saved. Refresh the branch list before trying again.",
};

/** Why the server refused a new name or a move of members. */
export function branchWriteRefusal(error: unknown): keyof typeof branchWriteRefusalCopy {
  const { reason, kind } = readFailure<RefusalOf<"branches.create" | "branches.rename" | "branches.moveMembers">>(error);
  // These strings have to equal the server's reasons exactly; one that differs drops to the
  // general kind below.
  switch (reason) {
    case "branch name already exists":
      return "name-taken";
    case "choose a different branch":
      return "different-target";
    case "branch not found":
      return "not-found";
    case "target branch is deactivated":
      return "target-deactivated";
    case "no active members on this branch":
      return "no-active-members";
  }
  // Only these two kinds have a text of their own. A 409 with an unknown reason, for instance,
  // ends as "other".
  return kind === "forbidden" || kind === "invalid" ? kind : "other";
}

export const branchDeactivationRefusalCopy = {
  "open-cash-session": "This branch still has an open cash session. Close it, then deactivate the branch.",
  "active-members": "Members on roll have this as their home branch. Move them to another branch first, then deactivate it.",
  "active-staff-grants": "Staff still hold permissions scoped to this branch. Move those staff to another branch first, then deactivate it.",
  "last-active-branch": "At least one active branch must remain. Create or reactivate another branch first.",
  "already-deactivated": "That branch had already been deactivated.",
  "not-deactivated": "That branch is not deactivated, so it cannot reactivate.",
  "not-found": "That branch no longer exists. Refresh the list.",
  forbidden: "Only the owner can change branch availability.",
  other: "The branch could not be changed. Try again.",
};

/** Why the server refused to close a branch or to open it again. */
export function branchDeactivationRefusal(error: unknown): keyof typeof branchDeactivationRefusalCopy {
  // Some reasons come with underscores and others with blanks, and each is matched in the form in
  // which it arrives.
  switch (readFailure<RefusalOf<"branches.deactivate" | "branches.reactivate">>(error).reason) {
    case "branch_has_open_cash_session":
      return "open-cash-session";
    case "branch_has_active_members":
      return "active-members";
    case "branch_has_active_staff_grants":
      return "active-staff-grants";
    case "last_active_branch":
      return "last-active-branch";
    case "branch already deactivated":
      return "already-deactivated";
    case "branch is not deactivated":
      return "not-deactivated";
    case "branch not found":
      return "not-found";
  }
  // Reached without a known reason: a 403 still gives "forbidden", while an invalid request has no
  // text of its own here and ends as "other".
  return readFailure(error).kind === "forbidden" ? "forbidden" : "other";
}

export function branchDeactivationFailureCopy(error: unknown): string {
  return branchDeactivationRefusalCopy[branchDeactivationRefusal(error)];
}
