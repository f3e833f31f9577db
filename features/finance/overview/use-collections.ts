/*
 * Holds the chosen collections period and loads a summary for each of its buckets and for the
 * window before. The view and today's date make the plan, the plan makes the reader, and the query
 * result is also registered for screen refresh.
 */
import { useMemo, useState } from "react";
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { useBusinessToday } from "@/features/frame/use-business-today";
import { oneAhead } from "@/ui/loading/one-ahead";
import { useOnlineQuery } from "@/ui/loading/online-query";
import { useScreenRefreshSlot } from "@/ui/loading/screen-refresh";
import { type CollectionsPeriodKey, planCollectionsPeriod } from "./collections-period";

/** The reports of the chosen period's buckets, then that of the window before: all of them or none. */
export function useCollections(businessId: string, timezone: string) {
  const [view, setView] = useState<CollectionsPeriodKey>("week");
  const today = useBusinessToday(timezone);
  const plan = useMemo(() => planCollectionsPeriod(view, today), [view, today]);
  const read = useMemo(() => {
    const { all, one } = oneAhead();
    // The previous window goes last, and Promise.all keeps that order in the results.
    const ranges = [...plan.buckets, plan.previous];
    // The async wrapper turns a throw from requireBusinessApi into a rejection, and one rejection
    // fails the whole set.
    return () => all(() => Promise.all(ranges.map((range) => one(async () => requireBusinessApi(businessId).financeReports.summary(range)))));
  }, [businessId, plan]);
  const reports = useOnlineQuery(read, [businessId, view, today]);
  useScreenRefreshSlot(reports);
  return { view, setView, plan, reports };
}
