import { gymApi } from "@/api/gym-api";
import { combineHourlyArrivals, previousWeek } from "@/features/attendance/attendance-rules";
import type { HomeSummary } from "@/features/home/today/derive-local-home-summary";
import type { OnlineQueryState } from "@/ui/loading/online-query";
import { useSignalledQuery } from "@/ui/loading/use-signalled-query";
import { type BranchDayRead, settleBranchDayReads } from "./settle-branch-day-reads";

type HourlyArrivals = { counts: number[]; total: number };
export type ArrivalsByHourRead = { today: HourlyArrivals; lastWeek: HourlyArrivals; refused: string[] };

/**
 * The gym's arrivals of today and of the same weekday before, from the day lists of all its branches. Read again for each
 * arrival that the gym's figures tell of, so that both say the same.
 */
export function useArrivalsByHour(businessId: string, { businessDate, timezone, visitsToday }: HomeSummary): OnlineQueryState<ArrivalsByHourRead> {
  const branchIds = visitsToday.byBranch.map(({ branchId }) => branchId);
  const dates = { today: businessDate, prior: previousWeek(businessDate) };
  const read = async () => {
    const reads = (["today", "prior"] as const).flatMap((day) => branchIds.map((branchId): BranchDayRead => ({ day, branchId })));
    const { attendanceVisits } = gymApi(businessId);
    const outcomes = await Promise.allSettled(reads.map(({ day, branchId }) => attendanceVisits.dayList({ branchId, date: dates[day] })));
    const settled = settleBranchDayReads(reads, outcomes);
    if (settled.status === "failed") throw settled.error;
    const { today, prior, refused } = settled;
    return { today: combineHourlyArrivals(today, timezone), lastWeek: combineHourlyArrivals(prior, timezone), refused };
  };
  return useSignalledQuery(visitsToday.total, read, [businessId, businessDate, branchIds.join()]);
}
