import type { DaySeed, Seed } from "@/server/calls/gym-seed";
import { instantOn } from "@/server/calls/sample-times";
import { gyms } from "@/server/records/gyms";
import { type Member, members } from "@/server/records/members/member";
import { nextMemberNumber } from "@/server/records/members/member-numbers";
import { type MembershipPeriod, membershipPeriods } from "@/server/records/members/membership-period";
import { latestEnding } from "@/server/records/members/membership-summary";
import { addDays, type BusinessDate, businessDateAt, dayOfLaterMonth, daysBetween } from "@/server/store/business-dates";
import { FIRST_NAMES, LAST_NAMES, madeUpMembers } from "./sample-names";
import { daysAhead, firstPeriods, laterPeriods, plansOnOffer } from "./sample-periods";

/** The first members stay active whatever the day does to the rest: whoever tries the gym finds 0001 on any day. */
const NEVER_ARCHIVED = 12;

/** The member who signed up and never came: every sample gym has somebody archived. */
const NEVER_CAME = 7;

/** Members who joined over the past year in the order of their numbers, each with the periods they paid for. */
export function seedSampleMembers(seed: Seed, { count, branchIds }: { count: number; branchIds: string[] }): void {
  const { records, random, today, gym } = seed;
  const digits = Math.max(4, String(count).length);
  // Overviews show twelve months: a few days more would be all that they compare them with.
  const oldestDays = daysBetween(dayOfLaterMonth(today, -11, 1), today);
  // More people join lately than long ago, so the gym grows.
  const joinedDaysAgo = () => Math.floor(oldestDays * random.next() ** 1.3);
  const joined = Array.from({ length: count }, () => joinedOn(seed, addDays(today, -joinedDaysAgo()))).sort();
  // All members first: their ids stay the same whatever the day does to the periods.
  const list = joined.map((joinedAt, index) => newMember(seed, { joinedAt, memberNumber: String(index + 1).padStart(digits, "0"), branchIds }));
  records.put(gyms, { ...(records.get(gyms, gym.id) ?? gym), lastMemberNumber: count });

  const offers = plansOnOffer(seed);
  for (const member of list) {
    const number = Number(member.memberNumber);
    const periods = number === NEVER_CAME || random.chance(0.03) ? [] : firstPeriods(seed, member, offers);
    for (const period of periods) records.put(membershipPeriods, period);
    const lastDay = periods.at(-1)?.lastValidDate ?? businessDateAt(member.createdAt, gym.timezone);
    // Some of those who left long ago were archived a month after their last day.
    const isGone = daysBetween(lastDay, today) > 60 && (number === NEVER_CAME || (number > NEVER_ARCHIVED && random.chance(0.4)));
    const archivedAt = isGone ? instantOn(addDays(lastDay, 30), 12 * 60, gym.timezone) : null;
    records.put(members, archivedAt ? { ...member, status: "archived", updatedAt: archivedAt, archivings: [{ archivedAt, restoredAt: null }] } : member);
  }
}

/**
 * Who renewed and who joined after a day on which the gym was last looked at. Somebody new comes for everybody who leaves: the gym
 * stays as large as it is. Gives the periods that were paid for.
 */
export function continueSampleMembers(seed: DaySeed, since: BusinessDate): MembershipPeriod[] {
  const { records, random, today, gym } = seed;
  const branchIds = [seed.branches.main.id, seed.branches.second.id];
  const offers = plansOnOffer(seed);
  const due = madeUpMembers(records).flatMap((member) => {
    const last = latestEnding(records.where(membershipPeriods, { memberId: member.id }));
    const ahead = daysAhead(member);
    return last && member.status === "active" && addDays(since, ahead) <= last.lastValidDate && last.lastValidDate < addDays(today, ahead)
      ? { member, last }
      : [];
  });
  const renewed = due.map(({ member, last }) => laterPeriods(seed, { member, last, offers }));
  const left = renewed.filter((periods) => periods.length === 0);
  const joined = left.map(() => joinedOn(seed, addDays(since, random.between(1, daysBetween(since, today)))));
  const first = joined.sort().flatMap((joinedAt) => {
    const member = records.put(members, newMember(seed, { joinedAt, memberNumber: nextMemberNumber(records, gym.id), branchIds }));
    return firstPeriods(seed, member, offers);
  });
  return [...renewed.flat(), ...first].map((period) => records.put(membershipPeriods, period));
}

/** Some time on that day; the day before, when that time is still to come. */
function joinedOn({ random, gym, now }: Seed, date: BusinessDate): string {
  const minutes = random.between(6 * 60, 21 * 60);
  const joinedAt = instantOn(date, minutes, gym.timezone);
  return joinedAt < now ? joinedAt : instantOn(addDays(date, -1), minutes, gym.timezone);
}

type Joining = { joinedAt: string; memberNumber: string; branchIds: string[] };

function newMember({ random }: Seed, { joinedAt, memberNumber, branchIds }: Joining): Member {
  const [first, last] = [random.pick(FIRST_NAMES), random.pick(LAST_NAMES)];
  const number = Number(memberNumber);
  return {
    id: random.id(),
    memberNumber,
    displayName: `${first} ${last}`,
    phone: number === 2 || random.chance(0.04) ? null : `+9190000${String(random.between(0, 99_999)).padStart(5, "0")}`,
    email: random.chance(0.7) ? `${first}.${last}${number}@example.com`.toLowerCase() : null,
    homeBranchId: random.chance(0.03) ? null : (branchIds[random.chance(0.68) ? 0 : branchIds.length - 1] ?? null),
    status: "active",
    createdAt: joinedAt,
    updatedAt: joinedAt,
    archivings: [],
  };
}
