/*
 * Describes the calls that read, save and price membership plans, along with the switches for
 * branch plans and member trials. Field schemas are built first from the shared limits, then
 * composed into inputs and outputs, and the two contracts at the end bind those to methods and
 * paths. Inputs are strict objects, so an unknown key is refused, while outputs are plain objects
 * that drop unknown keys. A plan is saved as a series of revisions: `save` addresses any plan by
 * its id, whereas `set` and `history` address a default plan by its duration.
 */
import * as v from "valibot";
import { declare } from "@/contracts/fields/declare";
import {
  clientRefSchema,
  currencySchema,
  instant,
  integerFrom,
  nameText,
  nonNegativeInteger,
  positiveInteger,
  trimmedText,
  uuidText,
} from "@/contracts/fields/fields";
import { PLAN_BRANCHES_MAX, PLAN_KINDS, PLAN_LABEL_MAX_LENGTH, PLAN_PRICE_MAX_MINOR, PLAN_REASON_MAX_LENGTH, PLAN_SCOPES } from "./membership-plan-values";

export const planKindSchema = v.picklist(PLAN_KINDS);

export const membershipPlanScopeSchema = v.picklist(PLAN_SCOPES);

export const membershipPlanLabelSchema = nameText(PLAN_LABEL_MAX_LENGTH);

/**
 * Zero is allowed, since a plan may be free. The upper limit is beyond a signed 32-bit integer, so
 * whatever holds a price needs a wider type.
 */
export const membershipPlanPriceMinorSchema = integerFrom(0, PLAN_PRICE_MAX_MINOR);

/**
 * The limit counts entries, not distinct branches: the same id sent 51 times is refused. An empty
 * list passes here, because whether it is right depends on the scope.
 */
const branchIds = v.pipe(v.array(uuidText), v.maxLength(PLAN_BRANCHES_MAX));

const reason = v.optional(trimmedText(1, PLAN_REASON_MAX_LENGTH));

/** Only a "selected" plan names branches, and it names at least one; one message serves both failures. */
function refineScopeBranches({ scope, branchIds = [] }: { scope: v.InferOutput<typeof membershipPlanScopeSchema>; branchIds?: string[] }): boolean {
  // Both sides must agree. "selected" with the same branch twice gives a set of size 1, so true
  // === true passes; "all" with one branch gives false === true and fails. A list that was left
  // out counts as empty.
  return (scope === "selected") === new Set(branchIds).size > 0;
}

/**
 * The object runs first and fills in `scope`, so the coverage check below it sees "all" when the
 * caller sent none. Each check looks at two fields, and `v.forward` puts its issue on the one
 * field that a form can mark. Duplicate branch ids pass and stay in the parsed value.
 */
export const membershipPlanSaveInput = v.pipe(
  v.strictObject({
    /** The plan to revise; absent, a new plan is made. */
    planId: v.optional(uuidText),
    planKind: v.optional(planKindSchema),
    label: membershipPlanLabelSchema,
    offered: v.boolean(),
    priceMinor: membershipPlanPriceMinorSchema,
    scope: v.optional(membershipPlanScopeSchema, "all"),
    branchIds: v.optional(branchIds),
    reason,
    requestKey: clientRefSchema,
  }),
  v.forward(
    v.check(({ planId, planKind }) => planId !== undefined || planKind !== undefined, "Choose the plan to revise or its duration."),
    ["planKind"],
  ),
  v.forward(
    v.check((plan) => refineScopeBranches(plan), "Choose at least one branch for a selected-branch plan."),
    ["branchIds"],
  ),
);

/** One revision of a plan; a period names it by its `id`. */
export const membershipPlanPriceOutput = v.object({
  id: uuidText,
  planKind: planKindSchema,
  offered: v.boolean(),
  priceMinor: membershipPlanPriceMinorSchema,
  currency: currencySchema,
  reason: v.nullable(v.string()),
  createdAt: instant,
  planId: uuidText,
  label: membershipPlanLabelSchema,
  scope: membershipPlanScopeSchema,
  branchIds,
  /** True for the one plan that each duration has from the start. */
  legacyDefault: v.boolean(),
});

/**
 * Readers narrow on `state`: a configured plan has every field of a revision, while one without a
 * price has null for the price, currency and revision id. Such a plan still has its `planId` and
 * label, but it can't be offered and covers every branch.
 */
export const membershipPlanPriceStateOutput = v.variant("state", [
  v.object({ ...membershipPlanPriceOutput.entries, state: v.literal("configured") }),
  v.object({
    planKind: planKindSchema,
    state: v.literal("not_configured"),
    id: v.null(),
    offered: v.literal(false),
    priceMinor: v.null(),
    currency: v.null(),
    reason: v.null(),
    createdAt: v.null(),
    planId: uuidText,
    label: membershipPlanLabelSchema,
    scope: v.literal("all"),
    branchIds: v.pipe(v.array(uuidText), v.length(0)),
    legacyDefault: v.boolean(),
  }),
]);

/**
 * A list with fewer than three plans doesn't match. The upper limit of 200 equals the number at
 * which `save` refuses another plan, so the two must change together.
 */
export const membershipPlanListOutput = v.object({
  /** The gym's own currency; a revision may have been priced in another. */
  currency: currencySchema,
  plans: v.pipe(v.array(membershipPlanPriceStateOutput), v.minLength(3), v.maxLength(200)),
  canConfigureBranchPlans: v.boolean(),
  branchPlansEnabled: v.boolean(),
});

export const membershipPlanPlanHistoryInput = v.strictObject({ planId: uuidText });

export const membershipPlanHistoryInput = v.strictObject({ planKind: planKindSchema });

/**
 * There is no cursor, so an answer holds at most 50 revisions and a longer history has to be cut
 * before it is returned.
 */
export const membershipPlanHistoryOutput = v.object({ entries: v.pipe(v.array(membershipPlanPriceOutput), v.maxLength(50)) });

/**
 * Unlike a save, this requires the duration, as that alone names the plan. Label, scope and
 * branches can't be sent here; being strict, the object refuses them.
 */
export const membershipPlanSetInput = v.strictObject({
  planKind: planKindSchema,
  offered: v.boolean(),
  priceMinor: membershipPlanPriceMinorSchema,
  reason,
  requestKey: clientRefSchema,
});

export const membershipPlanSetOutput = membershipPlanPriceOutput;

export const branchPlanSettingInput = v.strictObject({ enabled: v.boolean(), requestKey: clientRefSchema });

export const branchPlanSettingOutput = v.object({ enabled: v.boolean(), version: positiveInteger });

/**
 * Version 0 is valid when reading, but an update answers with at least 1. The switch is called
 * `memberTrialsEnabled` here and `enabled` in the update.
 */
export const memberTrialSettingsOutput = v.object({ memberTrialsEnabled: v.boolean(), version: nonNegativeInteger, canManage: v.boolean() });

export const memberTrialSettingUpdateInput = v.strictObject({ enabled: v.boolean(), requestKey: clientRefSchema });

export const memberTrialSettingUpdateOutput = v.object({ enabled: v.boolean(), version: positiveInteger });

/**
 * The names in braces match keys of the call's input. Two histories exist side by side: the one
 * under `by-id` takes a plan's id, the other a duration.
 */
export const membershipPlansContract = {
  list: declare({
    method: "GET",
    path: "/membership-plans",
    summary: "Read named membership plans and branch-plan eligibility",
    output: membershipPlanListOutput,
  }),
  save: declare({
    method: "POST",
    path: "/membership-plans",
    summary: "Create a named plan or append a revision (owner only)",
    successStatus: 201,
    input: membershipPlanSaveInput,
    output: membershipPlanPriceOutput,
    refuses: ["a gym has at most 200 plans", "branch not found", "membership plan not found", "plan_coverage_unavailable"],
  }),
  planHistory: declare({
    method: "GET",
    path: "/membership-plans/by-id/{planId}/history",
    summary: "Read the revision history of one plan",
    input: membershipPlanPlanHistoryInput,
    output: membershipPlanHistoryOutput,
    refuses: ["membership plan not found"],
  }),
  setBranchPlans: declare({
    method: "POST",
    path: "/membership-plan-settings/branch-plans",
    summary: "Enable or disable branch-scoped plans (owner only)",
    successStatus: 200,
    input: branchPlanSettingInput,
    output: branchPlanSettingOutput,
  }),
  history: declare({
    method: "GET",
    path: "/membership-plans/{planKind}/history",
    summary: "Read legacy default plan price history by duration",
    input: membershipPlanHistoryInput,
    output: membershipPlanHistoryOutput,
  }),
  set: declare({
    method: "POST",
    path: "/membership-plans/{planKind}",
    summary: "Record a new price revision for the legacy default plan",
    successStatus: 201,
    input: membershipPlanSetInput,
    output: membershipPlanSetOutput,
  }),
};

/**
 * Reading and changing share one path and differ only in the method.
 */
export const memberTrialSettingsContract = {
  get: declare({
    method: "GET",
    path: "/member-trial-settings",
    summary: "Read whether this gym offers free trials to members",
    output: memberTrialSettingsOutput,
  }),
  set: declare({
    method: "POST",
    path: "/member-trial-settings",
    summary: "Enable or disable member free trials (owner only)",
    successStatus: 200,
    input: memberTrialSettingUpdateInput,
    output: memberTrialSettingUpdateOutput,
  }),
};
