/*
 * Turns what is typed about a membership plan into a save request, and puts plans, changes and
 * outcomes into words. `draftFor` fills a draft, `validatePlanDraft` makes it a payload,
 * `describeChange` lists what would change, `planSaveBody` ties the payload to a plan and a
 * request key, and `planSaveRequest` shapes it for the server. `countSavedPlans` later looks for a
 * held save in a fresh list. Fingerprints tie an attempt or an open editor to one revision of a
 * plan. Prices are whole minor units throughout, and nothing here keeps state or calls the server.
 */
import type { InferInput, InferOutput } from "valibot";
import { type FailureKind, readFailure } from "@/api/read-failure";
import { typedName } from "@/contracts/fields/typed-texts";
import {
  type MembershipPlanScope,
  PLAN_LABEL_MAX_LENGTH,
  PLAN_PRICE_MAX_MINOR,
  PLAN_REASON_MAX_LENGTH,
  type PlanKind,
} from "@/contracts/members/membership-plan-values";
import type {
  branchPlanSettingOutput,
  membershipPlanListOutput,
  membershipPlanPriceOutput,
  membershipPlanPriceStateOutput,
  membershipPlanSaveInput,
} from "@/contracts/members/membership-plans";
import { currencyDigits, formatAmountMinor } from "@/ui/forms/payment-amount";

export type PlanList = InferOutput<typeof membershipPlanListOutput>;
export type Plan = InferOutput<typeof membershipPlanPriceStateOutput>;
/**
 * The member of the union whose `state` is "configured". Checking `state` is what lets TypeScript
 * treat the price as present.
 */
export type ConfiguredPlan = Extract<Plan, { state: "configured" }>;
export type PlanRevision = InferOutput<typeof membershipPlanPriceOutput>;
type PlanSaveInput = InferInput<typeof membershipPlanSaveInput>;
/** A branch's name, where it is known. */
export type BranchName = (branchId: string) => string | undefined;

export const planKinds: readonly { kind: PlanKind; label: string; months: number }[] = [
  { kind: "monthly", label: "Monthly", months: 1 },
  { kind: "quarterly", label: "Quarterly", months: 3 },
  { kind: "half_yearly", label: "Half-yearly", months: 6 },
  { kind: "yearly", label: "Yearly", months: 12 },
];

export const planScopes: readonly { scope: MembershipPlanScope; label: string; hint: string }[] = [
  { scope: "home", label: "Home branch only", hint: "Covers the branch that is the member's home when the plan is sold." },
  { scope: "selected", label: "Selected branches", hint: "Covers only the branches you tick." },
  { scope: "all", label: "All branches", hint: "Covers every branch, including branches added later." },
];

/** Grouped by thousands, unlike the money texts of the kit. */
export function formatPriceMinor(priceMinor: number, currency: string): string {
  return formatAmountMinor(priceMinor, currency);
}

type ParsedPrice = { ok: true; priceMinor: number } | { ok: false; error: string };

/** Exact at any length: the typed digits never become a fraction. */
export function parsePriceInput(text: string, currency: string): ParsedPrice {
  // Bad input is returned as a text for the field, not thrown, so callers must look at `ok` before
  // they read `priceMinor`.
  const refuse = (error: string): ParsedPrice => ({ ok: false, error });
  const digits = currencyDigits(currency);
  const typed = text.trim();
  if (!typed) return refuse("Enter a price.");
  // Without a match the fallback `[]` leaves `whole` undefined, which the next check refuses. A
  // point must have digits on both sides, so "1500." and ".5" fail, and only ASCII digits match.
  // Without a point `fraction` is "".
  const [, whole, fraction = ""] = /^([0-9]+)(?:\.([0-9]+))?$/.exec(typed) ?? [];
  if (whole === undefined) {
    return refuse(
      digits === 0
        ? "Enter the price as whole digits, such as 1500. Do not use symbols, commas or signs."
        : "Enter the price as digits with an optional decimal point, such as 1500 or 1500.50. Do not use symbols, commas or signs.",
    );
  }
  // Extra places are refused and not rounded, even when they are zeros: "1500.0" is turned down
  // for JPY.
  if (fraction.length > digits) {
    return refuse(
      digits === 0
        ? "This currency has no decimal places. Enter a whole number."
        : `This currency allows at most ${digits} decimal ${digits === 1 ? "place" : "places"}.`,
    );
  }
  // Padding the fraction to the currency's places and joining the two parts gives minor units
  // without any arithmetic. "1500.5" in INR becomes "1500" + "50", so 150050; "1.5" in KWD becomes
  // "1" + "500", so 1500.
  const priceMinor = BigInt(whole + fraction.padEnd(digits, "0"));
  // Compared as BigInt, because a long run of digits would lose exactness as a number. Once within
  // the limit, the value converts exactly. The limit is in minor units, so its size in whole units
  // depends on the currency's decimal places.
  if (priceMinor > BigInt(PLAN_PRICE_MAX_MINOR)) return refuse(`The price must be ${formatPriceMinor(PLAN_PRICE_MAX_MINOR, currency)} or less.`);
  return { ok: true, priceMinor: Number(priceMinor) };
}

/** The text of a price for its field, as `parsePriceInput` reads it back. */
export function priceInputText(priceMinor: number | null, currency: string): string {
  if (priceMinor === null) return "";
  const digits = currencyDigits(currency);
  // Padding to one more than the decimal places guarantees a digit before the point: 5 in INR
  // becomes "005" and then "0.05".
  const padded = String(priceMinor).padStart(digits + 1, "0");
  // Zero places need their own branch. `slice(0, -0)` is empty and `slice(-0)` is the whole text,
  // so 150000 in JPY would read ".150000".
  return digits === 0 ? padded : `${padded.slice(0, -digits)}.${padded.slice(-digits)}`;
}

export function coverageLabel(scope: MembershipPlanScope, branchIds: readonly string[], nameOf?: BranchName): string {
  if (scope === "all") return "All branches";
  if (scope === "home") return "Home branch only";
  // An id without a known name adds nothing to the list, so a shorter list shows that a name is
  // missing.
  const names = branchIds.flatMap((id) => nameOf?.(id) ?? []);
  // Names are given only if all are known, since a partial list would understate the coverage. The
  // first condition sends an empty selection to the count, "0 selected branches".
  if (names.length > 0 && names.length === branchIds.length) return `Selected: ${names.join(", ")}`;
  return `${branchIds.length} selected ${branchIds.length === 1 ? "branch" : "branches"}`;
}

/** What the editor holds, as typed and ticked. */
export type PlanDraft = {
  label: string;
  offered: boolean;
  priceText: string;
  reasonText: string;
  scope: MembershipPlanScope;
  branchIds: readonly string[];
};

/** A plan that was priced in another currency must be priced again. */
export function draftFor(plan: Plan | null, currency: string): PlanDraft {
  // A new plan starts as offered and covering all branches. Its empty name and price do not pass
  // `validatePlanDraft`, so both must be filled in first.
  if (!plan) return { label: "", offered: true, priceText: "", reasonText: "", scope: "all", branchIds: [] };
  // The bare figure of another currency would be read as an amount in this one, so the field is
  // left empty and validation asks for a price. A plan without a price gives an empty field as
  // well.
  const priceText = plan.currency === currency ? priceInputText(plan.priceMinor, currency) : "";
  // The reason starts empty because it is recorded with one revision and does not describe the
  // next.
  return { label: plan.label, offered: plan.offered, priceText, reasonText: "", scope: plan.scope, branchIds: [...plan.branchIds] };
}

/**
 * A draft that has passed `validatePlanDraft`: the price is in minor units of the currency it was
 * checked with, which the payload itself does not name.
 */
export type PlanSavePayload = {
  label: string;
  offered: boolean;
  priceMinor: number;
  /** Left out when empty. */
  reason?: string;
  scope: MembershipPlanScope;
  branchIds: readonly string[];
};

type PlanDraftErrors = Partial<Record<"label" | "price" | "reason" | "branches", string>>;
type PlanDraftCheck = { ok: true; payload: PlanSavePayload } | { ok: false; errors: PlanDraftErrors };

/**
 * Collects the faults of all fields in one pass, so that each can be shown at its own field. The
 * payload exists only when there are none.
 */
export function validatePlanDraft(draft: PlanDraft, currency: string): PlanDraftCheck {
  const price = parsePriceInput(draft.priceText, currency);
  const label = typedName(draft.label);
  const reason = draft.reasonText.trim();
  // Ticks are made unique and sorted, so "b", "a", "b" becomes "a", "b". For the other scopes they
  // are dropped, even if the draft still holds some.
  const branchIds = draft.scope === "selected" ? [...new Set(draft.branchIds)].sort() : [];

  const errors: PlanDraftErrors = {};
  if (!label) errors.label = "Enter a plan name.";
  // The figures in this message and in the one for the reason are typed out. They do not follow
  // the constants and must be changed along with them.
  if (label.length > PLAN_LABEL_MAX_LENGTH) errors.label = "The plan name must be 100 characters or fewer.";
  if (!price.ok) errors.price = price.error;
  if (reason.length > PLAN_REASON_MAX_LENGTH) errors.reason = "The reason must be 200 characters or fewer.";
  if (draft.scope === "selected" && branchIds.length === 0) errors.branches = "Tick at least one branch for a selected-branch plan.";
  // A refused price is already among the errors. Testing `price.ok` again is what lets TypeScript
  // read `price.priceMinor` below.
  if (!price.ok || Object.keys(errors).length > 0) return { ok: false, errors };
  const { offered, scope } = draft;
  // Spreading an empty string adds no key, so a blank reason is absent from the payload and not
  // sent as "".
  return { ok: true, payload: { label, offered, priceMinor: price.priceMinor, ...(reason && { reason }), scope, branchIds } };
}

type ReviewRow = { label: string; from: string; to: string };

/** What a save changes, for the last look before it. */
export function describeChange(plan: Plan | null, payload: PlanSavePayload, currency: string, nameOf?: BranchName): ReviewRow[] {
  // The old price is shown in the plan's own currency and the new one in the gym's, so a change of
  // currency is visible: "$50.00" to "₹4,000.00".
  const price = plan?.state === "configured" ? formatPriceMinor(plan.priceMinor, plan.currency) : "Not set";
  const name = { label: "Name", from: plan?.label ?? "New plan", to: payload.label };
  const coverage = {
    label: "Coverage",
    from: plan ? coverageLabel(plan.scope, plan.branchIds, nameOf) : "Not set",
    to: coverageLabel(payload.scope, payload.branchIds, nameOf),
  };
  // Status and price are listed even when they stay the same. Name and coverage appear for a new
  // plan, or when their texts differ.
  return [
    { label: "Status", from: plan ? planStatusLabel(plan) : "New plan", to: offeredLabel(payload.offered) },
    { label: "Price", from: price, to: formatPriceMinor(payload.priceMinor, currency) },
    ...[name, coverage].filter(({ from, to }) => !plan || from !== to),
  ];
}

/** A save as it is held while its outcome is unknown. */
export type PlanSaveBody = PlanSavePayload & { planId: string | null; planKind: PlanKind | null; requestKey: string };

/**
 * Sets either `planId` or `planKind` and leaves the other null. A null `planId` is how the later
 * steps recognise a new plan, and the kind of an existing plan cannot be changed by a save.
 */
export function planSaveBody(plan: Plan | null, kind: PlanKind, payload: PlanSavePayload, requestKey: string): PlanSaveBody {
  return { planId: plan?.planId ?? null, planKind: plan ? null : kind, ...payload, branchIds: [...payload.branchIds], requestKey };
}

/**
 * Undoes `planSaveBody`: the plan, kind and key are taken off so that the rest can be reviewed or
 * edited as a payload again.
 */
export function planSavePayloadOf({ planId: _id, planKind: _kind, requestKey: _key, ...payload }: PlanSaveBody): PlanSavePayload {
  return { ...payload, branchIds: [...payload.branchIds] };
}

/**
 * Names the plan by id, or a new one by its kind. Branches go along only for selected scope, which
 * is why `branchIds` is taken out of `body` first.
 */
export function planSaveRequest({ planId, planKind, branchIds, ...body }: PlanSaveBody): PlanSaveInput {
  // The "monthly" fallback needs both `planId` and `planKind` to be null, a pair that
  // `planSaveBody` does not build.
  const subject = planId === null ? { planKind: planKind ?? ("monthly" as const) } : { planId };
  return { ...subject, ...body, ...(body.scope === "selected" && { branchIds: [...branchIds] }) };
}

/** How many plans of the catalogue show what a save carried. `plan` is as it was when its editor was opened, or null for a new one. */
export function countSavedPlans({ plans }: Pick<PlanList, "plans">, plan: Plan | null, body: PlanSaveBody): number {
  // A reason left out of the save counts as null, the form in which the list gives a missing
  // reason.
  const { label, offered, priceMinor, scope, branchIds, reason = null } = body;
  // One text per set of values makes the comparison a plain string test. Branches are sorted in a
  // copy, so their order does not matter.
  const valuesOf = (values: Omit<PlanSavePayload, "reason"> & { reason: string | null }) =>
    JSON.stringify([values.label, values.offered, values.priceMinor, values.scope, [...values.branchIds].sort(), values.reason]);
  const wanted = valuesOf({ label, offered, priceMinor, scope, branchIds, reason });
  return plans.filter((latest) => {
    if (latest.state === "not_configured" || valuesOf(latest) !== wanted) return false;
    // For an existing plan equal values are not enough. Its fingerprint must also have moved on,
    // or a save that repeats the old values would look done before it was. A new plan has no id to
    // match, so its kind must agree, and more than one plan can count.
    return plan ? latest.planId === plan.planId && planStateFingerprint(latest) !== planStateFingerprint(plan) : latest.planKind === body.planKind;
  }).length;
}

export function planSavedCopy({ planId, label }: PlanSaveBody, answered = label): string {
  return `${answered} ${planId === null ? "added" : "saved"}.`;
}

/** For a plan that is there already. */
export function planSaveInput({ planId }: Plan, { reason, branchIds, ...values }: PlanSavePayload, requestKey: string): PlanSaveInput {
  const { label, offered, priceMinor, scope } = values;
  const optional = { ...(branchIds.length > 0 && { branchIds: [...branchIds] }), ...(reason && { reason }) };
  return { planId, label, offered, priceMinor, scope, ...optional, requestKey };
}

/** Names the current revision: what was begun on one is never repeated on the next. */
export function planStateFingerprint(plan: Plan): string {
  if (plan.state === "not_configured") return `${plan.planId}:not-configured`;
  return `${plan.id}:${plan.priceMinor}:${plan.createdAt}`;
}

/**
 * Made of the plan, the target and the revision it starts from, such as "p1:off:from:r1:5000:" and
 * the creation time. A repeat on the same revision gives the same key; a new revision gives
 * another.
 */
export function planOfferedAttemptEntity(plan: Plan, target: boolean): string {
  return `${plan.planId}:${onOff(target)}:from:${planStateFingerprint(plan)}`;
}

/**
 * The setting has no revision id to name, so the value shown at the start takes its place, as in
 * "on:from:off".
 */
export function branchPlansAttemptEntity(target: boolean, shown: boolean): string {
  return `${onOff(target)}:from:${onOff(shown)}`;
}

const onOff = (flag: boolean) => (flag ? "on" : "off");

/** Whether an editor that was opened on a plan, or for a new one, still shows what is in force. */
export function isPlanCurrent(list: Pick<PlanList, "currency" | "plans">, plan: Plan | null, currency: string): boolean {
  // Null for a new plan and undefined for a plan that is not in the list. In both cases there is
  // no revision to compare, and the currency alone decides.
  const latest = plan && list.plans.find(({ planId }) => planId === plan.planId);
  return list.currency === currency && (!latest || planStateFingerprint(latest) === planStateFingerprint(plan));
}

export const planOvertakenCopy = "The plans have changed since this was opened, so nothing was sent. Close this and open it again.";

const NOT_SAVED = "The plan could not be saved. Try again.";

/**
 * The `Record` type demands a text for each failure kind, so a kind added to `FailureKind` does
 * not compile until it has one here.
 */
const FAILURES: Record<FailureKind, string> = {
  unauthorized: "Your session has ended. Sign in again to continue.",
  forbidden: "Only the gym owner can change plan prices.",
  "not-found": "That plan no longer exists. Refresh the plan list.",
  invalid: "Tovrek did not accept these values. Check the name, price and coverage.",
  conflict: "This save conflicts with an earlier request. Review and try again.",
  "too-many": NOT_SAVED,
  server: NOT_SAVED,
  "no-answer": "Tovrek could not be reached. Check your connection and try again.",
};

const NO_BRANCH_PLANS =
  "Branch coverage is not available for this gym right now, so nothing was saved. Turn it on in the plan settings, or choose all branches.";

export function planSaveFailureCopy(error: unknown): string {
  // Both causes arrive as a conflict, and only the words "branch plans" in the message separate
  // them. The match is case-sensitive and depends on the server's wording.
  const { kind, message } = readFailure(error);
  return kind === "conflict" && message.includes("branch plans") ? NO_BRANCH_PLANS : FAILURES[kind];
}

/** The server takes a price without its currency, and would record the old figure in the gym's present one. */
export function repriceFirstCopy(planCurrency: string, currency: string): string {
  return `This plan is priced in ${planCurrency}. Set its price in ${currency} first.`;
}

export function planStatusLabel(plan: Plan): string {
  return plan.state === "not_configured" ? "Not configured" : offeredLabel(plan.offered);
}

const offeredLabel = (offered: boolean) => (offered ? "Offered" : "Not offered");

export function planOfferedSavedCopy({ label, offered }: Pick<PlanRevision, "label" | "offered">): string {
  return `${label} is now ${offered ? "offered" : "not offered"}.`;
}

export function branchPlansSavedCopy({ enabled }: Pick<InferOutput<typeof branchPlanSettingOutput>, "enabled">): string {
  return enabled ? "Branch-scoped plans enabled." : "Branch-scoped plans disabled. Existing plans keep their coverage.";
}

/**
 * Coverage can be edited only while branch plans are enabled. The right to flip that setting is a
 * separate flag, so the switch can be available while the setting is off.
 */
export function branchPlanControls(list: Pick<PlanList, "branchPlansEnabled" | "canConfigureBranchPlans">) {
  return { editScope: list.branchPlansEnabled, toggle: list.canConfigureBranchPlans };
}

/** Newest first. */
export function sortHistory<Revision extends Pick<PlanRevision, "id" | "createdAt">>(revisions: readonly Revision[]): Revision[] {
  // Ids are compared in descending order. The order says nothing about age, but it keeps revisions
  // of one moment from changing places between reads.
  const byId = (a: Revision, b: Revision) => (a.id < b.id ? 1 : a.id > b.id ? -1 : 0);
  // Sorts a copy, so the caller's list stays as it was. Times are compared as moments and not as
  // text, and a difference of 0 falls through to the ids.
  return [...revisions].sort((a, b) => Date.parse(b.createdAt) - Date.parse(a.createdAt) || byId(a, b));
}
