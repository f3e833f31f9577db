import type { PlanKind } from "@/contracts/members/membership-plan-values";
import type { Seed } from "@/server/calls/gym-seed";
import { instantOn } from "@/server/calls/sample-times";
import type { Member } from "@/server/records/members/member";
import { lastValidDateOf, type MembershipPeriod } from "@/server/records/members/membership-period";
import { membershipPlans, type PlanRevision, planRevisions } from "@/server/records/members/membership-plan";
import { addDays, type BusinessDate, businessDateAt } from "@/server/store/business-dates";

/** How likely a member goes on after a period of that length. */
const RENEWS: Readonly<Record<PlanKind, number>> = { monthly: 0.88, quarterly: 0.78, half_yearly: 0.7, yearly: 0.6 };

/** A plan that members can buy, with the prices that it has had. */
type Offer = { planKind: PlanKind; revisions: PlanRevision[] };

type Start = Pick<MembershipPeriod, "startDate" | "anchorDay">;

export function plansOnOffer({ records }: Seed): Offer[] {
  return records
    .all(membershipPlans)
    .map(({ id, planKind }) => ({ planKind, revisions: records.where(planRevisions, { planId: id }) }))
    .filter(({ revisions }) => revisions.at(-1)?.offered)
    .map((offer) => ({ ...offer, revisions: offer.revisions.filter(({ offered, priceMinor }) => offered && priceMinor > 0) }));
}

/** What a new member pays for from the day of joining until now, or until they leave. */
export function firstPeriods(seed: Seed, member: Member, offers: readonly Offer[]): MembershipPeriod[] {
  const startDate = businessDateAt(member.createdAt, seed.gym.timezone);
  const known = offers.filter(({ revisions: [first] }) => first && first.createdAt <= member.createdAt);
  return known.length > 0 ? paidPeriods(seed, { member, offer: seed.random.pick(known), start: { startDate, anchorDay: Number(startDate.slice(8)) } }) : [];
}

/** What a member pays for after a period that has ended, as long as the plan is still sold. */
export function laterPeriods(seed: Seed, { member, last, offers }: { member: Member; last: MembershipPeriod; offers: readonly Offer[] }): MembershipPeriod[] {
  const offer = offers.find(({ revisions }) => revisions.some(({ id }) => id === last.planRevisionId));
  const start = nextStart(seed, last);
  return offer && start ? paidPeriods(seed, { member, offer, start }) : [];
}

function paidPeriods(seed: Seed, { member, offer, start }: { member: Member; offer: Offer; start: Start }): MembershipPeriod[] {
  const periods: MembershipPeriod[] = [];
  const until = addDays(seed.today, daysAhead(member));
  for (let next: Start | null = start; next && next.startDate <= until; ) {
    const period = newPeriod(seed, { member, offer, start: next });
    periods.push(period);
    next = nextStart(seed, period);
  }
  return periods;
}

/** Some pay for their next period before the present one ends. */
export function daysAhead({ memberNumber }: Member): number {
  return Number(memberNumber) % 6 === 0 ? 7 : 0;
}

/** Most renew without a gap; some come back some days late and start afresh. */
function nextStart({ random }: Seed, { lastValidDate, planKind, anchorDay }: MembershipPeriod): Start | null {
  if (!random.chance(RENEWS[planKind])) return null;
  const gap = random.chance(0.15) ? random.between(2, 20) : 0;
  const startDate = addDays(lastValidDate, 1 + gap);
  return { startDate, anchorDay: gap > 0 ? Number(startDate.slice(8)) : anchorDay };
}

function newPeriod(seed: Seed, { member, offer, start }: { member: Member; offer: Offer; start: Start }): MembershipPeriod {
  const { planKind, revisions } = offer;
  const createdAt = paidAt(seed, member, start.startDate);
  const revision = revisions.findLast((candidate) => candidate.createdAt <= createdAt) ?? (revisions[0] as PlanRevision);
  return {
    ...start,
    id: seed.random.id(),
    memberId: member.id,
    planKind,
    lastValidDate: lastValidDateOf(start.startDate, planKind, start.anchorDay),
    reason: null,
    createdAt,
    planRevisionId: revision.id,
    planLabel: revision.label,
    branchScope: revision.scope,
    scopeHomeBranchId: revision.scope === "home" ? member.homeBranchId : null,
    scopeBranchIds: revision.branchIds,
  };
}

/** Whoever joins pays at once, others on the first day of the period or some days ahead. */
function paidAt({ random, gym, today, now }: Seed, { createdAt }: Member, startDate: BusinessDate): string {
  if (businessDateAt(createdAt, gym.timezone) === startDate) return createdAt;
  const duringDay = (date: BusinessDate) => instantOn(date, random.between(7 * 60, 20 * 60), gym.timezone);
  const onFirstDay = duringDay(startDate);
  return onFirstDay < now ? onFirstDay : duringDay(addDays(today, -random.between(1, 3)));
}
