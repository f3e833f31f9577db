import type { InferOutput } from "valibot";
import type { gymSummaryTodayOutput } from "@/contracts/gym/gym-summary";
import { businessDateOfArrival } from "@/data/local/sync/pull-apply";

/** The server's figures of a day, with whatever time zone the copy names. */
export type HomeSummary = Omit<InferOutput<typeof gymSummaryTodayOutput>, "timezone"> & { timezone: string };

export type LocalHomeFacts = {
  businessDate: string;
  timezone: string;
  members: HomeSummary["members"];
  /** The active members with a current period, each counted once, by the one that ends last. */
  periods: { current: number; expiringSoon: number };
  /** In the server's order of branches; those of the days around are left out here. */
  visits: { memberId: string; branchId: string; arrivedAt: string; admissionBasis: string }[];
  branches: { id: string; name: string }[];
};

/** The figures of the gym's day from the phone's copy. Saves that wait to be sent count too. */
export function deriveLocalHomeSummary({ businessDate, timezone, members, periods, visits, branches }: LocalHomeFacts): HomeSummary {
  const visitsOfDay = visits.filter(({ arrivedAt }) => businessDateOfArrival(arrivedAt, timezone) === businessDate);
  const withBasis = (basis: string) => visitsOfDay.filter(({ admissionBasis }) => admissionBasis === basis).length;
  return {
    businessDate,
    timezone,
    members,
    periods: {
      activeWithCurrentPeriod: periods.current,
      activeWithoutCurrentPeriod: members.active - periods.current,
      expiringSoon: periods.expiringSoon,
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

function totalsByBranch(visits: LocalHomeFacts["visits"], branches: LocalHomeFacts["branches"]) {
  const totals = new Map<string, number>();
  for (const { branchId } of visits) totals.set(branchId, (totals.get(branchId) ?? 0) + 1);
  const nameOf = (branchId: string) => branches.find(({ id }) => id === branchId)?.name ?? "Branch unavailable";
  return Array.from(totals, ([branchId, total]) => ({ branchId, branchName: nameOf(branchId), total }));
}
