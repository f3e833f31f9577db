import { useEffect, useRef } from "react";
import { gymApi } from "@/api/gym-api";
import { combineHourlyArrivals, previousWeek } from "@/features/attendance/attendance-rules";
import type { HomeSummary } from "@/features/home/today/derive-local-home-summary";
import { type OnlineQueryState, useOnlineQuery } from "@/ui/loading/online-query";
import { type BranchDayRead, settleBranchDayReads } from "./settle-branch-day-reads";

type HourlyArrivals = { counts: number[]; total: number };
export type ArrivalsByHourRead = { today: HourlyArrivals; lastWeek: HourlyArrivals; refused: string[] };

/** The gym's arrivals of today and of the same weekday before, from the day lists of all its branches. */
export function useArrivalsByHour(businessId: string, { businessDate, timezone, visitsToday }: HomeSummary): OnlineQueryState<ArrivalsByHourRead> {
  const branchIds = visitsToday.byBranch.map(({ branchId }) => branchId);
  const dates = { today: businessDate, prior: previousWeek(businessDate) };
  const ask = async (): Promise<ArrivalsByHourRead> => {
    const reads = (["today", "prior"] as const).flatMap((day) => branchIds.map((branchId): BranchDayRead => ({ day, branchId })));
    const { attendanceVisits } = gymApi(businessId);
    const outcomes = await Promise.allSettled(reads.map(({ day, branchId }) => attendanceVisits.dayList({ branchId, date: dates[day] })));
    const settled = settleBranchDayReads(reads, outcomes);
    if (settled.status === "failed") throw settled.error;
    const { today, prior, refused } = settled;
    return { today: combineHourlyArrivals(today, timezone), lastWeek: combineHourlyArrivals(prior, timezone), refused };
  };
  const last = useRef<Promise<ArrivalsByHourRead>>(undefined);
  const arrivals = useOnlineQuery(() => {
    last.current = ask();
    return last.current;
  }, [businessId, businessDate, branchIds.join()]);

  // Another part of the tab may hear of an arrival first: both are to say the same. What is on its way may count it already.
  const { reload } = arrivals;
  const { total } = visitsToday;
  useEffect(() => {
    let isNewest = true;
    const catchUp = (read: ArrivalsByHourRead) => isNewest && read.today.total !== total && reload();
    last.current?.then(catchUp, () => undefined);
    return () => {
      isNewest = false;
    };
  }, [total, reload]);
  return arrivals;
}
