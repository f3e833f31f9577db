/*
 * Describes how a membership period is listed, previewed and recorded for a member. Preview and
 * create start from the same choice of a plan's revision or a bare duration, with an optional
 * first day. Preview answers with the computed dates, price and overlap and writes nothing; create
 * records the period and asks for a reason when the first day was chosen. The checks across fields
 * run on the parsed object and are forwarded to one field, so that a form can place the message.
 */
import * as v from "valibot";
import { declare } from "@/contracts/fields/declare";
import { currencySchema, instant, integerFrom, isoDateSchema, trimmedText, uuidText } from "@/contracts/fields/fields";
import { PERIOD_REASON_MAX_LENGTH, PLAN_BRANCHES_MAX } from "./membership-plan-values";
import { membershipPlanPriceMinorSchema, membershipPlanScopeSchema, planKindSchema } from "./membership-plans";

/** Derived at the gym's business date: starts after it, covers it, or ended before it. */
export const membershipPeriodStatusSchema = v.picklist(["scheduled", "current", "ended"]);

export const membershipPeriodListInput = v.strictObject({ memberId: uuidText });

const choiceFields = {
  memberId: uuidText,
  planKind: v.optional(planKindSchema),
  /** The `id` of a plan's revision. */
  planRevisionId: v.optional(uuidText),
  /** Absent, the server suggests the first day. */
  startDate: v.optional(isoDateSchema),
};

const planOrDurationMessage = "Choose a plan or a duration.";

/**
 * True when exactly one of the two is given. With neither the comparison is true !== true, with
 * both it is false !== false, and both give false; a planKind alone gives false !== true, which
 * passes.
 */
function hasPlanOrDuration({ planKind, planRevisionId }: { planKind?: string; planRevisionId?: string }): boolean {
  return (planKind === undefined) !== (planRevisionId === undefined);
}

/**
 * A first day needs no reason here. The object is strict and has no reason field, so a form must
 * leave the reason out when it asks for a preview.
 */
export const membershipPeriodPreviewInput = v.pipe(
  v.strictObject(choiceFields),
  v.forward(
    v.check((choice) => hasPlanOrDuration(choice), planOrDurationMessage),
    ["planRevisionId"],
  ),
);

/**
 * The two reason checks together demand a first day and a reason as a pair: both or neither pass.
 * They cannot fail at once, so the reason field gets at most one of the two messages.
 */
export const createMembershipPeriodInput = v.pipe(
  v.strictObject({ ...choiceFields, reason: v.optional(trimmedText(1, PERIOD_REASON_MAX_LENGTH)) }),
  v.forward(
    v.check((choice) => hasPlanOrDuration(choice), planOrDurationMessage),
    ["planRevisionId"],
  ),
  v.forward(
    v.check(({ startDate, reason }) => startDate === undefined || reason !== undefined, "A reason is required when a start date is supplied."),
    ["reason"],
  ),
  v.forward(
    v.check(({ startDate, reason }) => reason === undefined || startDate !== undefined, "A reason is only allowed when a start date is supplied."),
    ["reason"],
  ),
);

/**
 * Spread flat into the period and preview answers, so its field names must not clash with theirs.
 * Without listed branches the array is empty, not null.
 */
export const membershipPeriodScopeOutput = v.object({
  branchScope: membershipPlanScopeSchema,
  /** The home branch that a "home" scope refers to. */
  scopeHomeBranchId: v.nullable(uuidText),
  scopeBranchIds: v.pipe(v.array(uuidText), v.maxLength(PLAN_BRANCHES_MAX)),
});

/**
 * The planKind is required even though a request may name just a planRevisionId, so a period made
 * from a plan must still be given its kind.
 */
export const membershipPeriodOutput = v.object({
  id: uuidText,
  memberId: uuidText,
  planKind: planKindSchema,
  startDate: isoDateSchema,
  lastValidDate: isoDateSchema,
  /** The day of the month to which the period's dates return after a shorter month. */
  anchorDay: integerFrom(1, 31),
  reason: v.nullable(v.string()),
  status: membershipPeriodStatusSchema,
  createdAt: instant,
  planRevisionId: v.nullable(uuidText),
  planLabel: v.nullable(v.string()),
  ...membershipPeriodScopeOutput.entries,
});

export const membershipPeriodListOutput = v.object({ periods: v.pipe(v.array(membershipPeriodOutput), v.maxLength(100)) });

/**
 * An overlap is reported here as a flag, whereas create refuses it. There is no id or createdAt,
 * because nothing has been stored.
 */
export const membershipPeriodPreviewOutput = v.object({
  planKind: planKindSchema,
  startDate: isoDateSchema,
  lastValidDate: isoDateSchema,
  anchorDay: integerFrom(1, 31),
  status: membershipPeriodStatusSchema,
  overlap: v.boolean(),
  /** True when the server chose the start date. */
  suggested: v.boolean(),
  planRevisionId: v.nullable(uuidText),
  planLabel: v.nullable(v.string()),
  priceMinor: v.nullable(membershipPlanPriceMinorSchema),
  currency: v.nullable(currencySchema),
  ...membershipPeriodScopeOutput.entries,
});

/**
 * A successful preview does not promise that create will succeed: create also refuses an archived
 * member and overlapping dates.
 */
export const membershipPeriodsContract = {
  list: declare({
    method: "GET",
    path: "/members/{memberId}/periods",
    summary: "List a member's membership periods with derived status",
    input: membershipPeriodListInput,
    output: membershipPeriodListOutput,
    refuses: ["member not found"],
  }),
  preview: declare({
    method: "GET",
    path: "/members/{memberId}/periods/preview",
    summary: "Preview a computed membership period without writing",
    input: membershipPeriodPreviewInput,
    output: membershipPeriodPreviewOutput,
    refuses: ["member not found", "membership plan not found", "plan revision not found", "the start date is too late"],
  }),
  create: declare({
    method: "POST",
    path: "/members/{memberId}/periods",
    summary: "Record a membership period for one member",
    successStatus: 201,
    input: createMembershipPeriodInput,
    output: membershipPeriodOutput,
    refuses: [
      "member is archived",
      "member not found",
      "membership plan not found",
      "plan revision not found",
      "the dates overlap another period of this member",
      "the start date is too late",
    ],
  }),
};
