import { useMemo, useState } from "react";
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { businessToday } from "@/features/finance/kit/figures/report-days";
import { useOnlineQuery } from "@/ui/loading/online-query";
import { type CollectionsPeriodKey, planCollectionsPeriod } from "./collections-period";

/** The reports of the chosen period's buckets, then that of the window before: all of them or none. */
export function useCollections(businessId: string, timezone: string) {
  const [view, setView] = useState<CollectionsPeriodKey>("week");
  const today = useMemo(() => businessToday(timezone), [timezone]);
  const plan = useMemo(() => planCollectionsPeriod(view, today), [view, today]);
  const reports = useOnlineQuery(async () => {
    const { financeReports } = requireBusinessApi(businessId);
    return Promise.all([...plan.buckets, plan.previous].map((range) => financeReports.summary(range)));
  }, [businessId, view, today]);
  return { view, setView, plan, reports };
}
