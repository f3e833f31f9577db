import type { InferOutput } from "valibot";
import type { gymSummaryTodayOutput } from "@/contracts/gym/gym-summary";
import { daysBetween } from "@/data/local/business-date";
import { businessDateOfArrival } from "@/data/local/pull-apply";

/** The server's figures of a day, with whatever time zone the copy names. */
export type HomeSummary = Omit<InferOutput<typeof gymSummaryTodayOutput>, "timezone"> & { timezone: string };

export type LocalHomeFacts = {
  businessDate: string;
  timezone: string;
  members: { id: string; status: string }[];
  periods: { id: string; memberId: string; status: string; lastValidDate: string }[];
  visits: { id: string; memberId: string; branchId: string; arrivedAt: string; admissionBasis: string }[];
  branches: { id: string; name: string }[];
};

const EXPIRING_WITHIN_DAYS = 7;

/** The figures of the gym's day from the phone's copy. Saves that wait to be sent count too. */
export function deriveLocalHomeSummary({ businessDate, timezone, members, periods, visits, branches }: LocalHomeFacts): HomeSummary {
  const active = new Set(members.filter(({ status }) => status !== "archived").map(({ id }) => id));
  const lastValidDates = latestCurrentPeriods(periods, active);
  const visitsOfDay = visits.filter(({ arrivedAt }) => businessDateOfArrival(arrivedAt, timezone) === businessDate);
  const withBasis = (basis: string) => visitsOfDay.filter(({ admissionBasis }) => admissionBasis === basis).length;
  return {
    businessDate,
    timezone,
    members: { active: active.size, archived: members.filter(({ status }) => status === "archived").length },
    periods: {
      activeWithCurrentPeriod: lastValidDates.size,
      activeWithoutCurrentPeriod: Math.max(0, active.size - lastValidDates.size),
      expiringSoon: [...lastValidDates.values()].filter((date) => isExpiring(daysBetween(businessDate, date))).length,
    },
    visitsToday: {
      total: visitsOfDay.length,
      distinctMembers: new Set(visitsOfDay.map(({ memberId }) => memberId)).size,
      covered: withBasis("covered"),
      noCurrentPeriod: withBasis("no_current_period"),
      byBranch: totalsByBranch(visitsOfDay, branches),
    },
  };
}

/** Each active member counts by the current period that ends last. */
function latestCurrentPeriods(periods: LocalHomeFacts["periods"], active: ReadonlySet<string>): Map<string, string> {
  const latest = new Map<string, string>();
  for (const { memberId, status, lastValidDate } of periods) {
    if (status !== "current" || !active.has(memberId)) continue;
    const kept = latest.get(memberId);
    if (kept === undefined || lastValidDate > kept) latest.set(memberId, lastValidDate);
  }
  return latest;
}

/** An unreadable date gives no number, which is never expiring. */
function isExpiring(days: number): boolean {
  return days >= 0 && days <= EXPIRING_WITHIN_DAYS;
}

function totalsByBranch(visits: LocalHomeFacts["visits"], branches: LocalHomeFacts["branches"]) {
  const totals = new Map<string, number>();
  for (const { branchId } of visits) totals.set(branchId, (totals.get(branchId) ?? 0) + 1);
  const nameOf = (branchId: string) => branches.find(({ id }) => id === branchId)?.name ?? "Branch unavailable";
  return Array.from(totals, ([branchId, total]) => ({ branchId, branchName: nameOf(branchId), total }));
}
