/*
 * Turns stored plans and their revisions into the answers that callers get. The catalogue joins
 * each plan with its last revision, or gives a placeholder of the same shape when there is none
 * yet.
 */
import type { GymCall } from "@/server/calls/call";
import { type MembershipPlan, membershipPlans, type PlanRevision, planRevisions } from "@/server/records/members/membership-plan";
import type { Records } from "@/server/store/records";

/** The gym's whole catalogue, as the plans screen and the phone's copy hold it. */
export function planListAnswer({ records, gym }: Pick<GymCall, "records" | "gym">) {
  return {
    currency: gym.currency,
    plans: records.all(membershipPlans).map((plan) => planState(records, plan)),
    canConfigureBranchPlans: true,
    branchPlansEnabled: gym.branchPlansEnabled,
  };
}

/**
 * Both records have an id: the revision's stays id, and the plan's becomes planId. The branch ids
 * are copied, so changing an answer leaves the record alone.
 */
export function revisionAnswer({ id: planId, planKind, legacyDefault }: MembershipPlan, { branchIds, ...revision }: PlanRevision) {
  return { ...revision, planId, planKind, legacyDefault, branchIds: [...branchIds] };
}

function planState(records: Records, plan: MembershipPlan) {
  const current = records.where(planRevisions, { planId: plan.id }).at(-1);
  if (current) return { ...revisionAnswer(plan, current), state: "configured" as const };
  // Without a revision there is no price, so the plan counts as not offered and shows its first
  // label.
  return {
    planId: plan.id,
    planKind: plan.planKind,
    label: plan.firstLabel,
    legacyDefault: plan.legacyDefault,
    state: "not_configured" as const,
    id: null,
    offered: false as const,
    priceMinor: null,
    currency: null,
    reason: null,
    createdAt: null,
    scope: "all" as const,
    branchIds: [],
  };
}
