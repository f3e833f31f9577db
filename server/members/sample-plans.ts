/*
 * Builds a price history by saving plans as the owner at moments in the past, from the oldest to
 * the newest. Revisions of default plans and wholly new plans go through the same save call and
 * differ in whether a plan id is passed. Branch plans are seeded by a function of their own,
 * because they need the ids of the branches.
 */
import type { GymSeed } from "@/server/calls/gym-seed";
import { daysAgo } from "@/server/calls/sample-times";
import type { StaffCalls } from "@/server/calls/staff-calls";
import { membershipPlans, type PlanRevision, planRevisions } from "@/server/records/members/membership-plan";
import { DEFAULT_LABELS } from "./default-plans";

type Offer = Omit<Parameters<StaffCalls["membershipPlans"]["save"]>[0], "offered">;

/** Gives the default plans their prices and adds named ones. The half-yearly plan stays without a price. */
export function seedSamplePlans({ as, records, owner, now }: GymSeed): void {
  const save = (days: number, offer: Offer, offered = true) => as(owner, daysAgo(now, days)).membershipPlans.save({ offered, ...offer });
  // Read before anything is saved, so a search for the monthly plan cannot meet the student or
  // visitor plan, which are of the monthly kind too.
  const plans = records.all(membershipPlans);
  const revise = (days: number, planKind: "monthly" | "quarterly" | "yearly", priceMinor: number, reason?: string) =>
    save(days, { planId: plans.find((plan) => plan.planKind === planKind)?.id, label: DEFAULT_LABELS[planKind], priceMinor, reason });

  revise(390, "monthly", 160_000);
  revise(390, "quarterly", 480_000);
  revise(390, "yearly", 1_600_000);
  save(300, { label: "Student monthly", planKind: "monthly", priceMinor: 120_000 });
  // The second price of the same plan: 160,000 minor units from 390 days ago, then 180,000 from
  // 120 days ago.
  revise(120, "monthly", 180_000, "New equipment on both floors");
  // The false at the end saves this plan as one that is not offered.
  const visitors = save(90, { label: "Visitor monthly", planKind: "monthly", priceMinor: 4_900 }, false);
  // From a time when the gym had another currency.
  records.put(planRevisions, { ...(records.get(planRevisions, visitors.id) as PlanRevision), currency: "USD" });
}

/** Plans that hold at some branches only. */
export function seedBranchPlans({ as, owner, now }: GymSeed, branchIds: string[]): void {
  as(owner, daysAgo(now, 200)).membershipPlans.save({ label: "Home branch monthly", planKind: "monthly", offered: true, priceMinor: 140_000, scope: "home" });
  // The const assertion keeps the scope as the literal "selected", where a plain object would
  // widen it to string.
  const selected = { label: "Two branches monthly", offered: true, priceMinor: 210_000, scope: "selected", branchIds } as const;
  as(owner, daysAgo(now, 60)).membershipPlans.save({ planKind: "monthly", ...selected });
}
