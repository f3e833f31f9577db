import type { CurrencyCode } from "@/contracts/fields/currency-codes";
import type { MembershipPlanScope, PlanKind } from "@/contracts/members/membership-plan-lists";
import type { GymSeed, SampleGymSeed } from "@/server/calls/gym-seed";
import { daysAgo } from "@/server/calls/sample-times";
import { SeededRandom } from "@/server/calls/seeded-random";
import { accessGrants } from "@/server/records/attendance/access-grants";
import { visits } from "@/server/records/attendance/visits";
import { members } from "@/server/records/members/members";
import { lastValidDateOf, membershipPeriods } from "@/server/records/members/membership-periods";
import { type MembershipPlan, membershipPlans, type PlanRevision, planRevisions } from "@/server/records/members/membership-plans";
import { addDays } from "@/server/store/business-dates";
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

/**
 * A plan that names its branches, and somebody who came back for it and waits for the invoice. Their ids come from elsewhere, so
 * that those of the other records stay as they are.
 */
export function seedBranchPlan(seed: SampleGymSeed): void {
  const own = { ...seed, random: new SeededRandom(7) };
  const branchIds = [seed.branches.main.id, seed.branches.second.id].sort();
  const offer: Offer = { label: "Two branches monthly", planKind: "monthly", priceMinor: 210_000, days: 60, scope: "selected", branchIds };
  const { id: planRevisionId, label: planLabel, scope: branchScope } = addRevision(own, newPlan(own, offer), offer);

  const { records, now, today } = seed;
  const startDate = addDays(today, -2);
  const createdAt = daysAgo(now, 2);
  const returning = records.where(members, { status: "active" }).find(({ id: memberId, homeBranchId, createdAt: joinedAt }) => {
    const periods = records.where(membershipPeriods, { memberId });
    const isAway = periods.length > 0 && periods.every(({ lastValidDate }) => lastValidDate < startDate);
    const wasHere = records.where(visits, { memberId }).some(({ arrivedAt }) => arrivedAt >= createdAt);
    return homeBranchId && joinedAt < createdAt && isAway && !wasHere && records.where(accessGrants, { memberId }).length === 0;
  });
  if (!returning) return;
  const anchorDay = Number(startDate.slice(8));
  const dates = { startDate, anchorDay, lastValidDate: lastValidDateOf(startDate, "monthly", anchorDay) };
  const covered = { planRevisionId, planLabel, branchScope, scopeHomeBranchId: null, scopeBranchIds: branchIds };
  records.put(membershipPeriods, { id: own.random.id(), memberId: returning.id, planKind: "monthly", reason: null, createdAt, ...dates, ...covered });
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
