import type { SampleGymSeed } from "@/server/calls/gym-seed";
import { daysAgo } from "@/server/calls/sample-times";
import { SeededRandom } from "@/server/calls/seeded-random";
import { members } from "@/server/records/members/members";
import { lastValidDateOf, membershipPeriods } from "@/server/records/members/membership-periods";
import { membershipPlans, type PlanRevision, planRevisions } from "@/server/records/members/membership-plans";
import { addDays } from "@/server/store/business-dates";

const FIRST_DAYS_AGO = 80;
const SECOND_DAYS_AGO = 45;

/**
 * Two months of one member were never billed: an invoice for the first needs the owner's reason, and the second was free, which
 * no invoice can be. With a chance of their own, so that they change nothing else in the gym.
 */
export function seedUnbilledPeriods({ records, now, today, gym }: SampleGymSeed): void {
  const random = new SeededRandom(6_143);
  const createdAt = daysAgo(now, 30);
  const label = "Staff family monthly";
  const plan = records.put(membershipPlans, { id: random.id(), planKind: "monthly", firstLabel: label, legacyDefault: false, createdAt });
  const price = { offered: true, priceMinor: 0, currency: gym.currency, scope: "all" as const, branchIds: [], reason: null };
  const free = records.put(planRevisions, { id: random.id(), planId: plan.id, label, ...price, createdAt });

  const joinedBefore = daysAgo(now, FIRST_DAYS_AGO + 1);
  const member = records
    .where(members, { status: "active" })
    .find(
      ({ id, homeBranchId, createdAt: joinedAt }) => homeBranchId && joinedAt < joinedBefore && records.where(membershipPeriods, { memberId: id }).length === 0,
    );
  if (!member) return;
  const addMonth = (startedDaysAgo: number, revision: PlanRevision | null) => {
    const startDate = addDays(today, -startedDaysAgo);
    const anchorDay = Number(startDate.slice(8));
    records.put(membershipPeriods, {
      id: random.id(),
      memberId: member.id,
      planKind: "monthly",
      startDate,
      lastValidDate: lastValidDateOf(startDate, "monthly", anchorDay),
      anchorDay,
      reason: "Carried over from the old register",
      createdAt,
      planRevisionId: revision?.id ?? null,
      planLabel: revision?.label ?? null,
      branchScope: "all",
      scopeHomeBranchId: null,
      scopeBranchIds: [],
    });
  };
  addMonth(FIRST_DAYS_AGO, null);
  addMonth(SECOND_DAYS_AGO, free);
}
