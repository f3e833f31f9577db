import type { DaySeed, Seed } from "@/server/calls/gym-seed";
import { instantOn } from "@/server/calls/sample-times";
import { SeededRandom } from "@/server/calls/seeded-random";
import { madeUpMembers } from "@/server/members/sample-names";
import { NEW_VISIT, type Visit, visitCorrections, visits } from "@/server/records/attendance/visits";
import { type Member, wasArchivedAt } from "@/server/records/members/member";
import { type MembershipPeriod, membershipPeriods } from "@/server/records/members/membership-period";
import type { StaffAssignment } from "@/server/records/team/staff";
import { staffName } from "@/server/records/team/staff-names";
import { addDays, type BusinessDate, businessDateAt, endOfDay, startOfDay } from "@/server/store/business-dates";
import { changeFeed } from "@/server/store/change-feed";

const VISITS_AT_MOST = 20_000;
const DAYS_BACK = 60;

/** How many come in each hour from 5 in the morning on: before work and after it. */
const HOURS = [2, 9, 14, 10, 5, 3, 2, 2, 1, 1, 2, 4, 9, 14, 12, 6, 2];
const FIRST_HOUR = 5;

/** How likely a member comes, from Sunday to Saturday. */
const DAYS = [0.12, 0.46, 0.42, 0.44, 0.38, 0.34, 0.26];

/** How many members are training whenever somebody looks at the gym, also in the middle of the night. */
const GUESTS = 6;
const GUEST_MINUTES = 80;
/** How many have left already, once the day is old enough: one of each kind that a desk meets is found among them. */
const GONE = 12;
const EARLY_MINUTES = 180;
const LONGEST_MINUTES = 110;
const MINUTE = 60_000;

type Person = { member: Member; periods: readonly MembershipPeriod[] };

const startOfSampleVisits = ({ today, gym }: Seed) => instantOn(addDays(today, -DAYS_BACK), 0, gym.timezone);

/** Visits that were made up here carry their own id as request key. */
export const isMadeUp = ({ id, requestKey }: Visit) => id === requestKey;

/** The visits since an instant, with busy and quiet hours; whoever came lately is still there. */
export function seedSampleVisits(seed: DaySeed, lastLook = ""): void {
  const { records, random, today, now, gym } = seed;
  const start = startOfSampleVisits(seed);
  const after = lastLook > start ? lastLook : start;
  checkOutSince(seed, after);
  const people = madeUpMembers(records).map((member) => ({ member, periods: records.where(membershipPeriods, { memberId: member.id }) }));
  // In a very large gym only some of the visits are made, so that it is there quickly.
  const share = Math.min(1, VISITS_AT_MOST / (people.length * DAYS_BACK * 0.2));
  for (let date = businessDateAt(after, gym.timezone); date <= today; date = addDays(date, 1)) {
    const chance = (DAYS[new Date(date).getUTCDay()] ?? 0) * share;
    const hasCome = whoCame(seed, date);
    const arrivals = people.flatMap((person) => {
      if (hasCome(person) || !random.chance(periodOn(person, date) ? chance : chance * 0.02)) return [];
      const arrivedAt = instantOn(date, minuteOfArrival(random), gym.timezone);
      return after < arrivedAt && arrivedAt < now && couldCome(person, arrivedAt) ? [newVisit(seed, person, arrivedAt)] : [];
    });
    for (const visit of arrivals.sort((a, b) => (a.arrivedAt < b.arrivedAt ? -1 : 1))) records.put(visits, visit);
  }
  seedGuests(seed, people);
}

/** Nobody comes twice on one day, nor after midnight while they are still there. */
function whoCame({ records, gym }: Seed, date: BusinessDate): (person: Person) => boolean {
  const since = startOfDay(date, gym.timezone) - LONGEST_MINUTES * MINUTE;
  const known = new Set(records.between(visits, "arrivedAt", since, endOfDay(date, gym.timezone)).map(({ memberId }) => memberId));
  return ({ member }) => known.has(member.id);
}

/** Members who came within the last hour or so, as many as are missing; and on a slow morning some who have been here already. */
function seedGuests(seed: DaySeed, people: readonly Person[]): void {
  const { records, today, now, gym, branches } = seed;
  const midnight = startOfDay(today, gym.timezone);
  const ago = (minutes: number) => Math.max(midnight, Date.parse(now) - minutes * MINUTE);
  const todays = records.between(visits, "arrivedAt", midnight, Date.parse(now));
  const expected = people.filter((person) => periodOn(person, today) && couldCome(person, new Date(midnight).toISOString()));

  const present = todays.filter(({ arrivedAt, checkedOutAt }) => Date.parse(arrivedAt) >= ago(GUEST_MINUTES) && checkedOutAt === null);
  bring(seed, expected, { count: GUESTS - present.length, from: ago(GUEST_MINUTES), to: Date.parse(now) });
  const gone = todays.filter(({ branchId, checkedOutAt }) => branchId === branches.main.id && checkedOutAt !== null);
  const fromMain = expected.filter(({ member }) => member.homeBranchId === branches.main.id).toReversed();
  if (ago(EARLY_MINUTES) > midnight) bring(seed, fromMain, { count: GONE - gone.length, from: ago(EARLY_MINUTES), to: ago(0.75 * EARLY_MINUTES) });
}

function bring(seed: DaySeed, expected: readonly Person[], { count, from, to }: { count: number; from: number; to: number }): void {
  const hasCome = whoCame(seed, seed.today);
  const people = expected.filter((person) => !hasCome(person));
  const step = Math.max(1, Math.floor(people.length / (2 * GONE)));
  for (let index = 0; index < Math.min(count, people.length); index++) {
    const arrivedAt = new Date(from + ((to - from) * (index + seed.random.next())) / count).toISOString();
    seed.records.put(visits, newVisit(seed, people[index * step] as Person, arrivedAt));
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
  const id = random.id();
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
  return random.chance(0.995) ? new Date(Date.parse(arrivedAt) + random.between(35, LONGEST_MINUTES) * MINUTE).toISOString() : null;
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
