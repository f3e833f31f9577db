import type { Seed } from "@/server/calls/gym-seed";
import { instantOn } from "@/server/calls/sample-times";
import type { SeededRandom } from "@/server/calls/seeded-random";
import { NEW_VISIT, type Visit, visitCorrections, visits } from "@/server/records/attendance/visits";
import type { Branch } from "@/server/records/gyms";
import { type Member, members, wasArchivedAt } from "@/server/records/members/members";
import { type MembershipPeriod, membershipPeriods } from "@/server/records/members/membership-periods";
import type { StaffAssignment } from "@/server/records/team/staff";
import { staffName } from "@/server/records/team/staff-names";
import { addDays, type BusinessDate, businessDateAt, startOfDay } from "@/server/store/business-dates";

const VISITS_AT_MOST = 20_000;
const DAYS_BACK = 60;

/** How many come in each hour from 5 in the morning on: before work and after it. */
const HOURS = [2, 9, 14, 10, 5, 3, 2, 2, 1, 1, 2, 4, 9, 14, 12, 6, 2];
const FIRST_HOUR = 5;

/** How likely a member comes, from Sunday to Saturday. */
const DAYS = [0.12, 0.46, 0.42, 0.44, 0.38, 0.34, 0.26];

/** So many are training whenever somebody looks at the gym, also in the middle of the night. */
const GUESTS = 6;
const GUEST_MS = 80 * 60_000;

type Place = { branches: readonly Branch[]; recordedBy: readonly StaffAssignment[] };
type Person = { member: Member; periods: readonly MembershipPeriod[] };
type Arrival = Place & Person & { arrivedAt: string };

export const startOfSampleVisits = ({ today, gym }: Seed) => instantOn(addDays(today, -DAYS_BACK), 0, gym.timezone);

/** The visits since an instant, with busy and quiet hours; whoever came lately is still there. */
export function seedSampleVisits(seed: Seed, { after, ...place }: Place & { after: string }): void {
  const { records, random, today, now, gym } = seed;
  const people = records.all(members).map((member) => ({ member, periods: records.where(membershipPeriods, { memberId: member.id }) }));
  // In a very large gym only some of the visits are made, so that it is there quickly.
  const share = Math.min(1, VISITS_AT_MOST / (people.length * DAYS_BACK * 0.2));
  for (let date = businessDateAt(after, gym.timezone); date <= today; date = addDays(date, 1)) {
    const chance = (DAYS[new Date(date).getUTCDay()] ?? 0) * share;
    const arrivals = people.flatMap((person) => {
      if (!random.chance(periodOn(person, date) ? chance : chance * 0.02)) return [];
      const arrivedAt = instantOn(date, minuteOfArrival(random), gym.timezone);
      return after < arrivedAt && arrivedAt < now && couldCome(person, arrivedAt) ? [newVisit(seed, { ...place, ...person, arrivedAt })] : [];
    });
    for (const visit of arrivals.sort((a, b) => (a.arrivedAt < b.arrivedAt ? -1 : 1))) records.put(visits, visit);
  }
  seedGuests(seed, place, people);
}

/** Members who came within the last hour or so. */
function seedGuests(seed: Seed, place: Place, people: readonly Person[]): void {
  const { records, random, today, now, gym } = seed;
  const midnight = startOfDay(today, gym.timezone);
  const [from, to] = [Math.max(midnight, Date.parse(now) - GUEST_MS), Date.parse(now)];
  const isNew = ({ member }: Person) => records.where(visits, { memberId: member.id }).every(({ arrivedAt }) => Date.parse(arrivedAt) < midnight);
  const expected = people.filter((person) => periodOn(person, today) && couldCome(person, new Date(from).toISOString()) && isNew(person));
  const step = Math.max(1, Math.floor(expected.length / GUESTS));
  for (let index = 0; index < Math.min(GUESTS, expected.length); index++) {
    const arrivedAt = new Date(from + ((to - from) * (index + random.next())) / GUESTS).toISOString();
    records.put(visits, newVisit(seed, { ...place, ...(expected[index * step] as Person), arrivedAt }));
  }
}

/** Yesterday somebody was checked in who had not come. */
export function invalidateSampleVisit({ records, random, gym, today }: Seed, by: StaffAssignment): void {
  const yesterday = records.all(visits).filter(({ arrivedAt }) => businessDateAt(arrivedAt, gym.timezone) === addDays(today, -1));
  const wrong = yesterday.at(-1);
  if (!wrong) return;
  const correction = records.put(visitCorrections, {
    id: random.id(),
    visitId: wrong.id,
    kind: "invalidate",
    reason: "Checked in the wrong member",
    linkedVisitId: null,
    correctedArrivedAt: null,
    correctedCheckedOutAt: null,
    expectedRevisionId: null,
    correctedByAssignmentId: by.id,
    requestKey: random.id(),
    createdAt: wrong.createdAt,
  });
  records.put(visits, { ...wrong, invalid: true, latestCorrectionId: correction.id });
}

function periodOn({ periods }: Person, date: BusinessDate): MembershipPeriod | undefined {
  return periods.find(({ startDate, lastValidDate }) => startDate <= date && date <= lastValidDate);
}

function couldCome({ member }: Person, arrivedAt: string): boolean {
  return member.createdAt <= arrivedAt && !wasArchivedAt(member, arrivedAt);
}

function newVisit(seed: Seed, { arrivedAt, branches, recordedBy, ...person }: Arrival): Visit {
  const { random, now, gym } = seed;
  const { member } = person;
  const period = periodOn(person, businessDateAt(arrivedAt, gym.timezone));
  const home = branches.find(({ id }) => id === member.homeBranchId);
  const branch = home && random.chance(0.9) ? home : random.pick(branches);
  const leftAt = new Date(Date.parse(arrivedAt) + random.between(35, 110) * 60_000).toISOString();
  const recorder = random.pick(recordedBy);
  const outside = period?.branchScope === "home" && period.scopeHomeBranchId !== branch.id;
  return {
    ...NEW_VISIT,
    id: random.id(),
    memberId: member.id,
    branchId: branch.id,
    requestKey: random.id(),
    arrivedAt,
    admissionBasis: period ? "covered" : "no_current_period",
    recordedByAssignmentId: recorder.id,
    createdAt: arrivedAt,
    // Some forget to check out.
    checkedOutAt: leftAt < now && random.chance(0.9) ? leftAt : null,
    outsideScope: outside ? "home" : null,
    ...(random.chance(0.02) ? recordedLater(seed, arrivedAt, recorder) : {}),
  };
}

/** Now and then the network was away, or the desk missed somebody and added the visit afterwards. */
function recordedLater({ records, random, now }: Seed, arrivedAt: string, recorder: StaffAssignment): Partial<Visit> {
  const createdAt = new Date(Date.parse(arrivedAt) + 20 * 60_000).toISOString();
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
