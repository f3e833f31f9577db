import type { CurrencyCode } from "@/contracts/fields/currency-codes";
import type { MembershipPlanScope, PlanKind } from "@/contracts/members/membership-plan-lists";
import type { GymSeed, SampleGymSeed } from "@/server/calls/gym-seed";
import { daysAgo } from "@/server/calls/sample-times";
import { SeededRandom } from "@/server/calls/seeded-random";
import { type MembershipPlan, membershipPlans, type PlanRevision, planRevisions } from "@/server/records/membership-plans";
import { DEFAULT_LABELS } from "./default-plans";

type Offer = {
  label: string;
  planKind: PlanKind;
  priceMinor: number;
  days: number;
  scope?: MembershipPlanScope;
  branchIds?: readonly string[];
  offered?: boolean;
  currency?: CurrencyCode;
  reason?: string;
};

/** Gives the default plans their prices and adds named ones. The half-yearly plan stays without a price. */
export function seedSamplePlans(seed: GymSeed): void {
  const defaults = new Map(seed.records.all(membershipPlans).map((plan) => [plan.planKind, plan]));
  const revise = (offer: Offer) => addRevision(seed, defaults.get(offer.planKind) as MembershipPlan, offer);
  const add = (offer: Offer) => addRevision(seed, newPlan(seed, offer), offer);

  revise({ label: DEFAULT_LABELS.monthly, planKind: "monthly", priceMinor: 160_000, days: 390 });
  revise({ label: DEFAULT_LABELS.monthly, planKind: "monthly", priceMinor: 180_000, days: 120, reason: "New equipment on both floors" });
  revise({ label: DEFAULT_LABELS.quarterly, planKind: "quarterly", priceMinor: 480_000, days: 390 });
  revise({ label: DEFAULT_LABELS.yearly, planKind: "yearly", priceMinor: 1_600_000, days: 390 });
  add({ label: "Student monthly", planKind: "monthly", priceMinor: 120_000, days: 300 });
  add({ label: "Home branch monthly", planKind: "monthly", priceMinor: 140_000, days: 200, scope: "home" });
  add({ label: "Visitor monthly", planKind: "monthly", priceMinor: 4_900, days: 90, currency: "USD", offered: false });
}

/** A plan that names its branches. Its ids come from elsewhere, so that those of the other records stay as they are. */
export function seedBranchPlan(seed: SampleGymSeed): void {
  const own = { ...seed, random: new SeededRandom(7) };
  const branchIds = [seed.branches.main.id, seed.branches.second.id].sort();
  const offer: Offer = { label: "Two branches monthly", planKind: "monthly", priceMinor: 210_000, days: 60, scope: "selected", branchIds };
  addRevision(own, newPlan(own, offer), offer);
}

function newPlan({ records, random, now }: GymSeed, { planKind, label, days }: Offer): MembershipPlan {
  return records.put(membershipPlans, { id: random.id(), planKind, legacyDefault: false, firstLabel: label, createdAt: daysAgo(now, days) });
}

function addRevision({ records, random, now, gym }: GymSeed, plan: MembershipPlan, offer: Offer): PlanRevision {
  return records.put(planRevisions, {
    id: random.id(),
    planId: plan.id,
    label: offer.label,
    offered: offer.offered ?? true,
    priceMinor: offer.priceMinor,
    currency: offer.currency ?? gym.currency,
    scope: offer.scope ?? "all",
    branchIds: offer.branchIds ?? [],
    reason: offer.reason ?? null,
    createdAt: daysAgo(now, offer.days),
  });
}
