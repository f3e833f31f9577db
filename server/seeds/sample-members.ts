import type { PlanKind } from "@/contracts/membership-plan-lists";
import { addDays, type BusinessDate, daysBetween } from "../business-dates";
import { gyms } from "../records/gyms";
import { type Member, members } from "../records/members";
import { lastValidDateOf, type MembershipPeriod, membershipPeriods } from "../records/membership-periods";
import { membershipPlans, type PlanRevision, planRevisions } from "../records/membership-plans";
import type { GymSeed } from "./gym-seed";
import { FIRST_NAMES, LAST_NAMES } from "./sample-names";
import { instantOn } from "./sample-times";

const OLDEST_DAYS = 380;

/** How likely a member goes on after a period of that length. */
const RENEWS: Readonly<Record<PlanKind, number>> = { monthly: 0.88, quarterly: 0.78, half_yearly: 0.7, yearly: 0.6 };

/** Members who joined over the past year in the order of their numbers, each with the periods they paid for. */
export function seedSampleMembers(seed: GymSeed, { count, branchIds }: { count: number; branchIds: string[] }): void {
  const { records, random, today, gym } = seed;
  const digits = Math.max(4, String(count).length);
  const joined = Array.from({ length: count }, () => joinedDaysAgo(random.next())).sort((a, b) => b - a);
  // All members first: their ids stay the same whatever the day does to the periods.
  const list = joined.map((days, index) => newMember(seed, { joinedOn: addDays(today, -days), number: index + 1, digits, branchIds }));
  records.put(gyms, { ...(records.get(gyms, gym.id) ?? gym), lastMemberNumber: count });

  const offers = offersOf(seed);
  for (const { joinedOn, ...member } of list) {
    const periods = random.chance(0.03) ? [] : paidPeriods(seed, { member, joinedOn, offers });
    for (const period of periods) records.put(membershipPeriods, period);
    const lastDay = periods.at(-1)?.lastValidDate ?? joinedOn;
    // Some of those who left long ago were archived a month after their last day.
    const archivedAt = daysBetween(lastDay, today) > 60 && random.chance(0.4) ? instantOn(addDays(lastDay, 30), 12 * 60, gym.timezone) : null;
    records.put(members, archivedAt ? { ...member, status: "archived", updatedAt: archivedAt, archivings: [{ archivedAt, restoredAt: null }] } : member);
  }
}

type Offer = { planKind: PlanKind; revisions: PlanRevision[] };

function offersOf({ records }: GymSeed): Offer[] {
  return records
    .all(membershipPlans)
    .map(({ id, planKind }) => ({ planKind, revisions: records.where(planRevisions, { planId: id }).filter((revision) => revision.offered) }))
    .filter(({ revisions }) => revisions.length > 0);
}

type NewMember = Member & { joinedOn: BusinessDate };

/** More people join lately than long ago, so the gym grows. */
function joinedDaysAgo(draw: number): number {
  return Math.floor(OLDEST_DAYS * draw ** 1.3);
}

function newMember(
  { random, gym, now }: GymSeed,
  { joinedOn, number, digits, branchIds }: { joinedOn: BusinessDate; number: number; digits: number; branchIds: string[] },
): NewMember {
  const [first, last] = [random.pick(FIRST_NAMES), random.pick(LAST_NAMES)];
  const memberNumber = String(number).padStart(digits, "0");
  const joinedAt = instantOn(joinedOn, random.between(6 * 60, 21 * 60), gym.timezone);
  const createdAt = joinedAt < now ? joinedAt : now;
  return {
    id: random.id(),
    memberNumber,
    displayName: `${first} ${last}`,
    phone: number === 2 || random.chance(0.04) ? null : `+9190000${String(random.between(0, 99_999)).padStart(5, "0")}`,
    email: random.chance(0.7) ? `${first}.${last}${number}@example.com`.toLowerCase() : null,
    homeBranchId: random.chance(0.03) ? null : (branchIds[random.chance(0.68) ? 0 : branchIds.length - 1] ?? null),
    status: "active",
    createdAt,
    updatedAt: createdAt,
    archivings: [],
    joinedOn,
  };
}

function paidPeriods(
  { random, today, gym, now }: GymSeed,
  { member, joinedOn, offers }: { member: Member; joinedOn: BusinessDate; offers: Offer[] },
): MembershipPeriod[] {
  const { planKind, revisions } = random.pick(offers.filter(({ revisions: [first] }) => first && first.createdAt <= member.createdAt));
  const periods: MembershipPeriod[] = [];
  let startDate = joinedOn;
  let anchorDay = Number(startDate.slice(8));
  // A few have paid for their next period before the present one ends.
  while (startDate <= today || (random.chance(0.25) && periods.length > 0 && daysBetween(today, startDate) <= 10)) {
    const lastValidDate = lastValidDateOf(startDate, planKind, anchorDay);
    const createdAt = startDate < today ? instantOn(startDate, 22 * 60, gym.timezone) : now;
    const revision = revisions.findLast((candidate) => candidate.createdAt <= createdAt) ?? (revisions[0] as PlanRevision);
    periods.push({
      id: random.id(),
      memberId: member.id,
      planKind,
      startDate,
      lastValidDate,
      anchorDay,
      reason: null,
      createdAt,
      planRevisionId: revision.id,
      planLabel: revision.label,
      branchScope: revision.scope,
      scopeHomeBranchId: revision.scope === "home" ? member.homeBranchId : null,
      scopeBranchIds: [],
    });
    if (startDate > today || !random.chance(RENEWS[planKind])) break;
    // Most renew without a gap; some come back some days late and start afresh.
    const gap = random.chance(0.15) ? random.between(2, 20) : 0;
    startDate = addDays(lastValidDate, 1 + gap);
    if (gap > 0) anchorDay = Number(startDate.slice(8));
  }
  return periods;
}
