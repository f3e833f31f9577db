import { PLAN_KINDS, type PlanKind } from "@/contracts/members/membership-plan-values";
import type { GymSeed } from "@/server/calls/gym-seed";
import { membershipPlans } from "@/server/records/members/membership-plan";

export const DEFAULT_LABELS: Readonly<Record<PlanKind, string>> = {
  monthly: "Monthly",
  quarterly: "Quarterly",
  half_yearly: "Half-yearly",
  yearly: "Yearly",
};

/** Each duration has a plan from the start; it can be sold once it has a price. */
export function seedDefaultPlans({ records, random, gym }: GymSeed): void {
  for (const planKind of PLAN_KINDS) {
    records.put(membershipPlans, { id: random.id(), planKind, legacyDefault: true, firstLabel: DEFAULT_LABELS[planKind], createdAt: gym.createdAt });
  }
}
