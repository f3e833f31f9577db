/*
 * Makes up visits for each day from sixty days ago to today. Each member is drawn against a chance
 * that depends on the weekday, a current period and the size of the gym; those who come get an
 * arrival time weighted by hour, and newVisit fills in branch, stay and check-out. Members and
 * their periods must already be stored, since both are read once at the start.
 */
import { addDays } from "../business-dates";
import type { Branch } from "../records/gyms";
import { type Member, members, wasArchivedAt } from "../records/members";
import { type MembershipPeriod, membershipPeriods } from "../records/membership-periods";
import { type Visit, visits } from "../records/visits";
import type { GymSeed } from "./gym-seed";
import { instantOn } from "./sample-times";
import type { SeededRandom } from "./seeded-random";

/**
 * Scales the chances instead of cutting the list off. Up to 1,666 members the share is 1; with
 * 10,000 it is 20,000 / 120,000, a sixth, so Monday's 0.46 becomes about 0.077.
 */
const VISITS_AT_MOST = 20_000;
const DAYS_BACK = 60;

/** How many come in each hour from 5 in the morning on: before work and after it. */
const HOURS = [2, 9, 14, 10, 5, 3, 2, 2, 1, 1, 2, 4, 9, 14, 12, 6, 2];
const FIRST_HOUR = 5;

/** How likely a member comes, from Sunday to Saturday. */
const DAYS = [0.12, 0.46, 0.42, 0.44, 0.38, 0.34, 0.26];

type VisitSeeds = { branches: readonly Branch[]; recordedBy: readonly string[] };

/** The visits of the last two months, with busy and quiet hours; whoever came lately is still there. */
export function seedSampleVisits(seed: GymSeed, { branches, recordedBy }: VisitSeeds): void {
  const { records, random, today, now } = seed;
  const people = records.all(members).map((member) => ({ member, periods: records.where(membershipPeriods, { memberId: member.id }) }));
  // In a very large gym only some of the visits are made, so that it is there quickly.
  const share = Math.min(1, VISITS_AT_MOST / (people.length * DAYS_BACK * 0.2));
  for (let date = addDays(today, -DAYS_BACK); date <= today; date = addDays(date, 1)) {
    // A date without a time is parsed as midnight UTC, so the UTC weekday is right whatever the
    // server's time zone.
    const chance = (DAYS[new Date(date).getUTCDay()] ?? 0) * share;
    const arrivals = people.flatMap(({ member, periods }) => {
      const period = periods.find(({ startDate, lastValidDate }) => startDate <= date && date <= lastValidDate);
      if (!random.chance(period ? chance : chance * 0.02)) return [];
      const arrivedAt = instantOn(date, minuteOfArrival(random), seed.gym.timezone);
      // Drops draws that can't have happened: before the member was created, later today than now,
      // or while archived.
      const wasThere = member.createdAt <= arrivedAt && arrivedAt < now && !wasArchivedAt(member, arrivedAt);
      return wasThere ? [newVisit(seed, { member, period, arrivedAt, branches, recordedBy })] : [];
    });
    for (const visit of arrivals.sort((a, b) => (a.arrivedAt < b.arrivedAt ? -1 : 1))) records.put(visits, visit);
  }
}

type Arrival = VisitSeeds & { member: Member; period: MembershipPeriod | undefined; arrivedAt: string };

function newVisit({ random, now }: GymSeed, { member, period, arrivedAt, branches, recordedBy }: Arrival): Visit {
  const home = branches.find(({ id }) => id === member.homeBranchId);
  // A member without a home among these branches gets any of them. With two branches, the others
  // end up at home about 95 times in 100, as the second pick may hit it again.
  const branch = home && random.chance(0.9) ? home : random.pick(branches);
  const leftAt = new Date(Date.parse(arrivedAt) + random.between(35, 110) * 60_000).toISOString();
  const syncedAt = random.chance(0.01) ? new Date(Date.parse(arrivedAt) + 20 * 60_000).toISOString() : null;
  const outside = period?.branchScope === "home" && period.scopeHomeBranchId !== branch.id;
  return {
    id: random.id(),
    memberId: member.id,
    branchId: branch.id,
    requestKey: random.id(),
    arrivedAt,
    admissionBasis: period ? "covered" : "no_current_period",
    recordedByAssignmentId: random.pick(recordedBy),
    createdAt: syncedAt ?? arrivedAt,
    // Some forget to check out.
    checkedOutAt: leftAt < now && random.chance(0.9) ? leftAt : null,
    source: "live",
    recordedOffline: syncedAt !== null,
    syncedAt,
    attestedArrivalAt: null,
    confirmedAt: null,
    retrospectiveReason: null,
    confirmingStaffDisplayName: null,
    invalid: false,
    latestCorrectionId: null,
    outsideScope: outside ? "home" : null,
  };
}

function minuteOfArrival(random: SeededRandom): number {
  // The weights add up to 98. A draw of 0.2 gives 19.6; taking off 2, 9 and 14 brings it below
  // zero at index 2, so the hour is 7.
  let left = random.next() * HOURS.reduce((sum, weight) => sum + weight, 0);
  const hour = HOURS.findIndex((weight) => {
    left -= weight;
    return left < 0;
  });
  return (FIRST_HOUR + hour) * 60 + random.between(0, 59);
}
