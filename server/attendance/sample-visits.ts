import type { DaySeed, Seed } from "@/server/calls/gym-seed";
import { instantOn } from "@/server/calls/sample-times";
import { SeededRandom } from "@/server/calls/seeded-random";
import { NEW_VISIT, type Visit, visitCorrections, visits } from "@/server/records/attendance/visits";
import { type Member, members, wasArchivedAt } from "@/server/records/members/member";
import { type MembershipPeriod, membershipPeriods } from "@/server/records/members/membership-period";
import type { StaffAssignment } from "@/server/records/team/staff";
import { staffName } from "@/server/records/team/staff-names";
import { addDays, type BusinessDate, businessDateAt, startOfDay } from "@/server/store/business-dates";
import { changeFeed } from "@/server/store/change-feed";

const VISITS_AT_MOST = 20_000;
const DAYS_BACK = 60;

/** How many come in each hour from 5 in the morning on: before work and after it. */
const HOURS = [2, 9, 14, 10, 5, 3, 2, 2, 1, 1, 2, 4, 9, 14, 12, 6, 2];
const FIRST_HOUR = 5;

/** How likely a member comes, from Sunday to Saturday. */
const DAYS = [0.12, 0.46, 0.42, 0.44, 0.38, 0.34, 0.26];

/** So many are training whenever somebody looks at the gym, also in the middle of the night. */
const GUESTS = 6;
const MINUTE = 60_000;
const GUEST_MS = 80 * MINUTE;
const LONGEST_MINUTES = 110;

type Person = { member: Member; periods: readonly MembershipPeriod[] };

const startOfSampleVisits = ({ today, gym }: Seed) => instantOn(addDays(today, -DAYS_BACK), 0, gym.timezone);

/** Visits that were made up here carry their own id as request key. */
export const isMadeUp = ({ id, requestKey }: Visit) => id === requestKey;

/** The visits since an instant, with busy and quiet hours; whoever came lately is still there. */
export function seedSampleVisits(seed: DaySeed, after = startOfSampleVisits(seed)): void {
  const { records, random, today, now, gym } = seed;
  checkOutSince(seed, after);
  const people = records.all(members).map((member) => ({ member, periods: records.where(membershipPeriods, { memberId: member.id }) }));
  // In a very large gym only some of the visits are made, so that it is there quickly.
  const share = Math.min(1, VISITS_AT_MOST / (people.length * DAYS_BACK * 0.2));
  for (let date = businessDateAt(after, gym.timezone); date <= today; date = addDays(date, 1)) {
    const chance = (DAYS[new Date(date).getUTCDay()] ?? 0) * share;
    const arrivals = people.flatMap((person) => {
      if (!random.chance(periodOn(person, date) ? chance : chance * 0.02)) return [];
      const arrivedAt = instantOn(date, minuteOfArrival(random), gym.timezone);
      return after < arrivedAt && arrivedAt < now && couldCome(person, arrivedAt) ? [newVisit(seed, person, arrivedAt)] : [];
    });
    for (const visit of arrivals.sort((a, b) => (a.arrivedAt < b.arrivedAt ? -1 : 1))) records.put(visits, visit);
  }
  seedGuests(seed, people);
}

/** Members who came within the last hour or so, as many as are missing. */
function seedGuests(seed: DaySeed, people: readonly Person[]): void {
  const { records, random, today, now, gym } = seed;
  const midnight = startOfDay(today, gym.timezone);
  const [from, to] = [Math.max(midnight, Date.parse(now) - GUEST_MS), Date.parse(now)];
  const todays = records.between(visits, "arrivedAt", midnight, to);
  const missing = GUESTS - todays.filter(({ arrivedAt, checkedOutAt }) => Date.parse(arrivedAt) >= from && checkedOutAt === null).length;
  const known = new Set(todays.map(({ memberId }) => memberId));
  const expected = people.filter((person) => periodOn(person, today) && couldCome(person, new Date(from).toISOString()) && !known.has(person.member.id));
  const step = Math.max(1, Math.floor(expected.length / GUESTS));
  for (let index = 0; index < Math.min(missing, expected.length); index++) {
    const arrivedAt = new Date(from + ((to - from) * (index + random.next())) / GUESTS).toISOString();
    records.put(visits, newVisit(seed, expected[index * step] as Person, arrivedAt));
  }
}

/** Whoever was there at an instant has left since, but for those whom somebody checked in. */
function checkOutSince({ records, now }: Seed, after: string): void {
  const [from, to] = [Date.parse(after) - LONGEST_MINUTES * MINUTE, Date.parse(after)];
  for (const visit of records.between(visits, "arrivedAt", from, to)) {
    const leftAt = visit.checkedOutAt === null && !visit.invalid && isMadeUp(visit) ? departureOf(visit) : null;
    if (leftAt && leftAt < now) records.put(visits, { ...visit, checkedOutAt: leftAt });
  }
}

/** A gym that is kept for long holds no more of these visits than a new one. No phone has them: its copy goes back half as far. */
export function forgetOldVisits(seed: Seed): void {
  const { records } = seed;
  const first = startOfSampleVisits(seed);
  for (const visit of records.all(visits).filter((known) => known.arrivedAt < first && isMadeUp(known))) {
    for (const { id } of records.where(visitCorrections, { visitId: visit.id })) records.remove(visitCorrections, id);
    records.remove(visits, visit.id);
    changeFeed(records).forget("visit", visit.id);
  }
}

function periodOn({ periods }: Person, date: BusinessDate): MembershipPeriod | undefined {
  return periods.find(({ startDate, lastValidDate }) => startDate <= date && date <= lastValidDate);
}

function couldCome({ member }: Person, arrivedAt: string): boolean {
  return member.createdAt <= arrivedAt && !wasArchivedAt(member, arrivedAt);
}

function newVisit(seed: DaySeed, person: Person, arrivedAt: string): Visit {
  const { random, now, gym, staff } = seed;
  const branches = [seed.branches.main, seed.branches.second];
  const { member } = person;
  const period = periodOn(person, businessDateAt(arrivedAt, gym.timezone));
  const home = branches.find(({ id }) => id === member.homeBranchId);
  const branch = home && random.chance(0.9) ? home : random.pick(branches);
  const id = crypto.randomUUID();
  const leftAt = departureOf({ id, arrivedAt });
  const recorder = random.pick([staff.admin, staff.reception]);
  const outside = period?.branchScope === "home" && period.scopeHomeBranchId !== branch.id;
  return {
    ...NEW_VISIT,
    id,
    memberId: member.id,
    branchId: branch.id,
    requestKey: id,
    arrivedAt,
    admissionBasis: period ? "covered" : "no_current_period",
    recordedByAssignmentId: recorder.id,
    createdAt: arrivedAt,
    checkedOutAt: leftAt && leftAt < now ? leftAt : null,
    outsideScope: outside ? "home" : null,
    ...(random.chance(0.02) ? recordedLater(seed, arrivedAt, recorder) : {}),
  };
}

/** When somebody leaves follows from the visit's id, so that it is known before. Some forget to check out. */
function departureOf({ id, arrivedAt }: Pick<Visit, "id" | "arrivedAt">): string | null {
  const random = new SeededRandom(Number.parseInt(id.slice(0, 8), 16));
  return random.chance(0.9) ? new Date(Date.parse(arrivedAt) + random.between(35, LONGEST_MINUTES) * MINUTE).toISOString() : null;
}

/** Now and then the network was away, or the desk missed somebody and added the visit afterwards. */
function recordedLater({ records, random, now }: Seed, arrivedAt: string, recorder: StaffAssignment): Partial<Visit> {
  const createdAt = new Date(Date.parse(arrivedAt) + 20 * MINUTE).toISOString();
  if (createdAt >= now) return {};
  if (random.chance(0.5)) return { createdAt, recordedOffline: true, syncedAt: createdAt };
  const attested = { attestedArrivalAt: arrivedAt, confirmedAt: createdAt, confirmingStaffDisplayName: staffName(records, recorder) };
  return { createdAt, source: "retrospective", retrospectiveReason: "The desk was busy with a new member", ...attested };
}

function minuteOfArrival(random: SeededRandom): number {
  let left = random.next() * HOURS.reduce((sum, weight) => sum + weight, 0);
  const hour = HOURS.findIndex((weight) => {
    left -= weight;
    return left < 0;
  });
  return (FIRST_HOUR + hour) * 60 + random.between(0, 59);
}
