/*
 * Counts members, memberships and visits for today, and follows joining, coverage and lapses month
 * by month. Both calls work from the gym's own business date and time zone, so a day or month
 * begins at local midnight and not at midnight UTC. The figures are reckoned from the records on
 * each call and nothing is stored.
 */
import type { TimeZoneName } from "@/contracts/fields/time-zones";
import type { GymCall } from "@/server/calls/call";
import { family } from "@/server/calls/family";
import { type Visit, visits } from "@/server/records/attendance/visits";
import { members } from "@/server/records/members/member";
import { type MembershipPeriod, membershipPeriods } from "@/server/records/members/membership-period";
import { membershipOn } from "@/server/records/members/membership-summary";
import { addDays, type BusinessDate, dayOfLaterMonth, endOfDay, startOfDay } from "@/server/store/business-dates";
import { allBranches } from "./branches";

export const gymSummaryFamily = family("gymSummary", {
  today: {
    run: (call) => {
      const { records, today, gym } = call;
      const active = records.where(members, { status: "active" });
      // One entry per active member, so somebody with two overlapping periods still counts once
      // below.
      const memberships = active.map(({ id }) => membershipOn(records.where(membershipPeriods, { memberId: id }), today));
      const current = memberships.filter(({ state }) => state === "current");
      return {
        businessDate: today,
        // A gym may work in a zone that the pickers do not offer.
        timezone: gym.timezone as TimeZoneName,
        members: { active: active.length, archived: records.all(members).length - active.length },
        periods: {
          activeWithCurrentPeriod: current.length,
          activeWithoutCurrentPeriod: active.length - current.length,
          expiringSoon: current.filter(({ expiringSoon }) => expiringSoon).length,
        },
        visitsToday: visitCounts(call),
      };
    },
  },

  memberTrends: {
    run: (call, { months }) => {
      // The first days run from the oldest month to the current one. With today 2031-03-15 and
      // three months, the offsets -2, -1 and 0 give 1 January, 1 February and 1 March.
      const firsts = Array.from({ length: months }, (_, index) => dayOfLaterMonth(call.today, index + 1 - months, 1));
      return { businessDate: call.today, timezone: call.gym.timezone as TimeZoneName, months: monthRows(call, firsts) };
    },
  },
});

/** An invalidated visit counts nowhere. */
function visitCounts({ records, today, gym }: GymCall) {
  const list = records.between(visits, "arrivedAt", startOfDay(today, gym.timezone), endOfDay(today, gym.timezone)).filter(({ invalid }) => !invalid);
  // The two bases need not add up to the total: a visit marked "not_evaluated" counts in the total
  // alone.
  const withBasis = (basis: Visit["admissionBasis"]) => list.filter(({ admissionBasis }) => admissionBasis === basis).length;
  const totalAt = (id: string) => list.filter(({ branchId }) => branchId === id).length;
  // A closed branch is still shown if it had visits today; otherwise the rows would add up to less
  // than the total.
  const shown = allBranches(records).filter(({ id, status }) => status === "active" || totalAt(id) > 0);
  return {
    total: list.length,
    distinctMembers: new Set(list.map(({ memberId }) => memberId)).size,
    covered: withBasis("covered"),
    noCurrentPeriod: withBasis("no_current_period"),
    byBranch: shown.map(({ id, name }) => ({ branchId: id, branchName: name, total: totalAt(id) })),
  };
}

/** One row a month. Whether a member is archived today changes nothing in past months. */
function monthRows({ records, today, gym }: GymCall, firsts: readonly BusinessDate[]) {
  const joined = records.all(members).map(({ createdAt }) => Date.parse(createdAt));
  const periodsByMember = Map.groupBy(records.all(membershipPeriods), ({ memberId }) => memberId);
  const lapses = [...periodsByMember.values()].flatMap((periods) => lapsedPeriods(periods, today)).map(({ lastValidDate }) => lastValidDate);
  // The current month is measured at its end too, which may lie ahead: on 15 March a period must
  // already reach 31 March to count as active.
  return firsts.map((month) => {
    const nextMonth = dayOfLaterMonth(month, 1, 1);
    const monthEnd = addDays(nextMonth, -1);
    // The end is the start of the next month and is itself left out, so a member created exactly
    // at local midnight belongs to one month only.
    const [from, to] = [startOfDay(month, gym.timezone), startOfDay(nextMonth, gym.timezone)];
    // Only the last day matters: a period from 20 February to 19 March counts for February and not
    // for March. Dates written year first compare correctly as text.
    const covers = ({ startDate, lastValidDate }: MembershipPeriod) => startDate <= monthEnd && monthEnd <= lastValidDate;
    return {
      month,
      monthEnd,
      activeMemberships: [...periodsByMember.values()].filter((periods) => periods.some(covers)).length,
      newMembers: joined.filter((time) => from <= time && time < to).length,
      lapsedMemberships: lapses.filter((date) => month <= date && date <= monthEnd).length,
    };
  });
}

/** Periods that have ended and that no other period of the member carries on from the next day. */
function lapsedPeriods(periods: readonly MembershipPeriod[], today: BusinessDate): MembershipPeriod[] {
  return periods.filter(({ lastValidDate }) => {
    const nextDay = addDays(lastValidDate, 1);
    // A period that ends today has not lapsed yet. One that ended on 28 February is carried on by
    // another that starts on 1 March or overlaps that day; the period itself cannot match, as its
    // own last day lies before it.
    return lastValidDate < today && !periods.some((other) => other.startDate <= nextDay && nextDay <= other.lastValidDate);
  });
}
