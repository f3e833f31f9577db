/*
 * Loads three finance reports for one date range and hands the screen their states together with
 * the range controls. The chosen range and the gym's time zone are state; today, the presets, the
 * days in use and the two validity flags are worked out from them on every render. The summary
 * also feeds back: its time zone replaces the initial UTC, which can move today and so the range
 * that the queries depend on.
 */
import { useEffect, useState } from "react";
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { isCollectedByDayRangeValid, isSummaryRangeValid, reportPresets } from "@/features/finance/kit/figures/report-days";
import { useBusinessToday } from "@/features/frame/use-business-today";
import { sweepSharedFiles } from "@/platform/storage/shared-files";
import { useOnlineQuery } from "@/ui/loading/online-query";
import { useScreenRefreshSlot } from "@/ui/loading/screen-refresh";
import { daysInUse, FIRST_RANGE } from "./report-range";

/** The reports of a range of the gym's days, each with a state of its own; one that the range does not allow is not asked for. */
export function useReports(businessId: string) {
  const [choice, setChoice] = useState(FIRST_RANGE);
  const [timeZone, setTimeZone] = useState("UTC");
  const today = useBusinessToday(timeZone);
  const presets = reportPresets(today);
  const { from, to } = daysInUse(choice, presets, today);
  const hasTotals = isSummaryRangeValid(from, to);
  const hasDays = isCollectedByDayRangeValid(from, to);
  // Called inside the queries, so the API is looked up only when a report is really asked for.
  const reports = () => requireBusinessApi(businessId).financeReports;
  const summary = useOnlineQuery(() => (hasTotals ? reports().summary({ from, to }) : null), [businessId, from, to, hasTotals]);
  const daily = useOnlineQuery(() => (hasDays ? reports().collectedByDay({ from, to }) : null), [businessId, from, to, hasDays]);
  const plans = useOnlineQuery(() => (hasTotals ? reports().collectedByPlan({ from, to }) : null), [businessId, from, to, hasTotals]);
  useScreenRefreshSlot({
    reload: () => {
      for (const read of [summary, daily, plans]) read.reload();
    },
  });
  const gymZone = summary.data?.timezone;
  // Setting state while rendering makes React render again at once with the gym's zone. The
  // comparison stops this from looping. At 20:00 UTC, for example, a gym in India is already on
  // the next day.
  if (gymZone && gymZone !== timeZone) setTimeZone(gymZone);
  useEffect(sweepSharedFiles, []);
  return { choice, setChoice, presets, from, to, hasTotals, hasDays, summary, daily, plans };
}

export type Reports = ReturnType<typeof useReports>;
