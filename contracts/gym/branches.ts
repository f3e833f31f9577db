/*
 * Describes the life of a gym's branches: creating, renaming, emptying, deactivating and
 * reactivating them, with three lists of different detail. Writes take strict inputs that refuse
 * unknown keys, while the outputs use plain objects, which drop them. Create, rename, deactivate
 * and reactivate answer with the same full branch record. Moving the members away comes before
 * deactivation, which is refused while a branch still has active ones.
 */
import * as v from "valibot";
import { declare } from "@/contracts/fields/declare";
import { branchNameSchema, instant, lowerCasedUuid, nonNegativeInteger, positiveInteger, uuidText } from "@/contracts/fields/fields";

/**
 * The status values shared by the history and the management record.
 */
export const branchLifecycleStatusSchema = v.picklist(["active", "deactivated"]);

/**
 * One name rule for create and rename, so a branch cannot be renamed to something that create
 * would refuse.
 */
export const branchNameInput = branchNameSchema;

export const branchOutput = v.object({ id: uuidText, name: v.string() });

/**
 * A response with more than 200 branches fails the schema; it is not cut short.
 */
export const listBranchesOutput = v.pipe(v.array(branchOutput), v.maxLength(200));

/**
 * Adds the status to id and name, because this list also holds deactivated branches.
 */
export const branchHistoryEntrySchema = v.object({ id: uuidText, name: v.string(), status: branchLifecycleStatusSchema });

export const branchHistoryOutput = v.pipe(v.array(branchHistoryEntrySchema), v.maxLength(200));

/**
 * The two counts match two of the refusals of deactivate: branch_has_active_members and
 * branch_has_open_cash_session. Staff grants can block it as well but have no count here, so two
 * zeros do not promise that the call succeeds.
 */
export const branchAdminOutput = v.object({
  id: uuidText,
  name: v.string(),
  status: branchLifecycleStatusSchema,
  deactivatedAt: v.nullable(instant),
  /** Active members whose home branch it is. */
  activeMemberCount: nonNegativeInteger,
  openCashSessionCount: nonNegativeInteger,
});

/**
 * Wraps the array in an object and sets no upper length, unlike the two bare lists above.
 */
export const branchAdminListOutput = v.object({ branches: v.array(branchAdminOutput) });

export const branchCreateInput = v.strictObject({ name: branchNameInput });

export const branchRenameInput = v.strictObject({ branchId: lowerCasedUuid, name: branchNameInput });

/**
 * Nothing here compares the two ids. The same branch given twice passes the schema and is left to
 * the refusal "choose a different branch".
 */
export const branchMoveMembersInput = v.strictObject({ branchId: lowerCasedUuid, targetBranchId: lowerCasedUuid });

/**
 * The count starts at 1: a branch without active members is answered with a refusal, not with a
 * move of 0.
 */
export const branchMoveMembersOutput = v.object({ moved: positiveInteger, targetBranchId: uuidText });

/**
 * Deactivate and reactivate need nothing but the branch, so they share this input.
 */
export const branchLifecycleIdInput = v.strictObject({ branchId: uuidText });

/**
 * Gives the whole record after a write, so a caller can replace its row, counts included, without
 * reading the list again.
 */
export const branchLifecycleOutput = v.object({ branch: branchAdminOutput });

/**
 * The refusals are matched by their exact words, some of them sentences and some snake_case codes,
 * so a changed spelling must also change in GymRefusal. Deactivate can be refused for more than
 * its summary names: active staff grants and being the last active branch block it too.
 */
export const branchesContract = {
  create: declare({
    method: "POST",
    path: "/branches",
    summary: "Create a branch (owner only)",
    input: branchCreateInput,
    output: branchLifecycleOutput,
    refuses: ["branch name already exists"],
  }),
  rename: declare({
    method: "PATCH",
    path: "/branches/{branchId}",
    summary: "Rename a branch (owner only)",
    input: branchRenameInput,
    output: branchLifecycleOutput,
    refuses: ["branch name already exists", "branch not found"],
  }),
  moveMembers: declare({
    method: "POST",
    path: "/branches/{branchId}/move-members",
    summary: "Move every active home-branch member (owner or admin)",
    input: branchMoveMembersInput,
    output: branchMoveMembersOutput,
    refuses: ["branch not found", "choose a different branch", "no active members on this branch", "target branch is deactivated"],
  }),
  list: declare({ method: "GET", path: "/branches", summary: "List the signed-in staff member's active branches", output: listBranchesOutput }),
  history: declare({
    method: "GET",
    path: "/branches/history",
    summary: "List every branch with its lifecycle state for historical filters",
    output: branchHistoryOutput,
  }),
  manage: declare({
    method: "GET",
    path: "/branches/manage",
    summary: "List every branch with its lifecycle state (owner only)",
    output: branchAdminListOutput,
  }),
  deactivate: declare({
    method: "POST",
    path: "/branches/{branchId}/deactivate",
    summary: "Deactivate a branch, refused while cash or home-branch members are open (owner only)",
    input: branchLifecycleIdInput,
    output: branchLifecycleOutput,
    refuses: [
      "branch already deactivated",
      "branch not found",
      "branch_has_active_members",
      "branch_has_active_staff_grants",
      "branch_has_open_cash_session",
      "last_active_branch",
    ],
  }),
  reactivate: declare({
    method: "POST",
    path: "/branches/{branchId}/reactivate",
    summary: "Reactivate a branch (owner only)",
    input: branchLifecycleIdInput,
    output: branchLifecycleOutput,
    refuses: ["branch is not deactivated", "branch not found"],
  }),
};
