/*
 * Reads the visits of one branch and day, and compares them with the same weekday a week earlier.
 * Only the day's list is polled, while `isLive` holds; its last good answer is kept, and from the
 * date and zone in that answer, not from the caller's `date`, the comparison is worked out. A
 * reload of the screen reads both lists again.
 */
import type { InferOutput } from "valibot";
import type { ApiClient } from "@/api/staff-api";
import type { attendanceDayVisitOutput } from "@/contracts/attendance/attendance-visits";
import { safeZone } from "@/data/local/business-date";
import type { EndedHere } from "@/data/local/readers";
import { hourlyCounts, previousWeek, withoutInvalid } from "@/features/attendance/attendance-rules";
import { useOnlineQuery } from "@/ui/loading/online-query";
import { useScreenRefreshSlot } from "@/ui/loading/screen-refresh";
import { useLastGood } from "./use-last-good";
import { usePolledOnlineQuery } from "./use-polled-online-query";

export type AttendanceDayVisit = InferOutput<typeof attendanceDayVisitOutput> & EndedHere;

/** A day as it was last read. All figures stand for that moment. */
export type DayList = { date: string; timezone: string; visits: AttendanceDayVisit[]; readAt: number };

type ArrivalsSource = { api: ApiClient; branchId: string; date: string; isLive: boolean };

/** The arrivals of one branch and day, and how many came on the same weekday a week before. */
export function useArrivals({ api, branchId, date, isLive }: ArrivalsSource) {
  const read = async (day: string): Promise<DayList> => {
    const list = await api.attendanceVisits.dayList({ branchId, date: day });
    // `readAt` is taken from this device's clock once the answer is in, not when it was asked for.
    return { ...list, timezone: safeZone(list.timezone), readAt: Date.now() };
  };
  const query = usePolledOnlineQuery(() => read(date), [branchId, date], { enabled: isLive });
  const day = useLastGood(query);

  // Without a day there is no date to go back from, and the second query then yields null without
  // a call.
  const weekBefore = day && previousWeek(day.date);
  const lastWeek = useOnlineQuery(() => (weekBefore ? read(weekBefore) : null), [branchId, weekBefore]);

  useScreenRefreshSlot({
    reload: () => {
      query.reload();
      lastWeek.reload();
    },
  });

  // Null means that there is nothing to compare with yet, while 0 is a real count of a week-old
  // day without arrivals.
  return { query, day, lastWeekArrivals: day && lastWeek.data ? countArrivals(lastWeek.data, day.timezone) : null };
}

/**
 * Counts the earlier list in the zone of the day on show, not its own. Hours with 2, 0 and 5
 * arrivals give 7; no visits give 0.
 */
function countArrivals({ visits }: DayList, timezone: string): number {
  return hourlyCounts(withoutInvalid(visits), timezone).reduce((sum, count) => sum + count, 0);
}
