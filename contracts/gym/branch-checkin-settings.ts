/*
 * Describes how the check-in approval mode of branches is read and changed, for one branch or for
 * many at once. A reader gets the current change id of each branch and hands it back as the
 * expected one with a write, so that a change made in between can be refused. Both writes also
 * carry a request key. The single write answers with one setting, the bulk write with a count and
 * the list of settings.
 */
import * as v from "valibot";
import { declare } from "@/contracts/fields/declare";
import { clientRefSchema, instant, integerFrom, lowerCasedUuid, uuidText } from "@/contracts/fields/fields";

export const branchCheckinModeSchema = v.picklist(["automatic", "staff_confirmed"]);

/**
 * Lower-cases the id, so the same branch written in capitals compares equal afterwards.
 */
export const branchCheckinSettingIdSchema = lowerCasedUuid;

export const branchCheckinRequestKeySchema = clientRefSchema;

/**
 * The key expectedChangeId must be present even when its value is null; leaving it out fails the
 * schema.
 */
export const branchCheckinSettingInput = v.strictObject({
  branchId: branchCheckinSettingIdSchema,
  mode: branchCheckinModeSchema,
  /** The branch's change as the caller read it, null for a branch that was never changed. */
  expectedChangeId: v.nullable(lowerCasedUuid),
  requestKey: branchCheckinRequestKeySchema,
});

/**
 * The bulk form of the single input: mode and request key move up to the whole request, while each
 * branch keeps its own expected change.
 */
export const branchCheckinSettingExpectedBranch = v.strictObject({
  branchId: branchCheckinSettingIdSchema,
  expectedChangeId: v.nullable(lowerCasedUuid),
});

/**
 * Takes 1 to 200 branches, so an empty list fails before the service is asked. The schema does not
 * look for a branch named twice.
 */
export const branchCheckinSettingsApplyAllInput = v.strictObject({
  mode: branchCheckinModeSchema,
  requestKey: branchCheckinRequestKeySchema,
  branches: v.pipe(v.array(branchCheckinSettingExpectedBranch), v.minLength(1), v.maxLength(200)),
});

/**
 * currentChangeId is the value to send back as expectedChangeId; both accept null.
 */
export const branchCheckinSettingOutput = v.strictObject({
  branchId: uuidText,
  branchName: v.string(),
  mode: branchCheckinModeSchema,
  currentChangeId: v.nullable(uuidText),
  changedAt: v.nullable(instant),
  changedByDisplayName: v.nullable(v.string()),
  canManage: v.boolean(),
});

/**
 * Shared by the list and the bulk answer. Its bound of 200 equals that of the bulk input, so a
 * full list can be sent back in one request.
 */
const branches = v.pipe(v.array(branchCheckinSettingOutput), v.maxLength(200));

export const branchCheckinSettingsOutput = v.strictObject({ branches, canApplyAll: v.boolean() });

export const branchCheckinSettingUpdateOutput = v.strictObject({ setting: branchCheckinSettingOutput });

/**
 * The count may be 0 although the input needs at least one branch.
 */
export const branchCheckinSettingsApplyAllOutput = v.strictObject({ applied: integerFrom(0, 200), branches });

/**
 * Each write has its own wording for a stale expectation, so a caller must compare with the text
 * that belongs to the endpoint it used.
 */
export const branchCheckinSettingsContract = {
  list: declare({
    method: "GET",
    path: "/branch-checkin-settings",
    summary: "Read current approval mode for active branches",
    output: branchCheckinSettingsOutput,
  }),
  set: declare({
    method: "PUT",
    path: "/branches/{branchId}/checkin-settings",
    summary: "Change approval mode for one branch",
    input: branchCheckinSettingInput,
    output: branchCheckinSettingUpdateOutput,
    refuses: ["branch is deactivated", "branch not found", "the check-in mode was changed by somebody else"],
  }),
  applyAll: declare({
    method: "POST",
    path: "/branch-checkin-settings/apply-all",
    summary: "Apply one approval mode to every active branch atomically",
    input: branchCheckinSettingsApplyAllInput,
    output: branchCheckinSettingsApplyAllOutput,
    refuses: ["the branches or their check-in modes have changed"],
  }),
};
