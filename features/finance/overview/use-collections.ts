import { useMemo, useState } from "react";
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { useBusinessToday } from "@/features/frame/use-business-today";
import { useOnlineQuery } from "@/ui/loading/online-query";
import { useScreenRefreshSlot } from "@/ui/loading/screen-refresh";
import { type CollectionsPeriodKey, planCollectionsPeriod } from "./collections-period";

/**
 * The reports of the chosen period's buckets, then that of the window before: all of them or none. After a failure they follow the other
 * figures of the overview.
 */
export function useCollections(businessId: string, timezone: string) {
  const [view, setView] = useState<CollectionsPeriodKey>("week");
  const today = useBusinessToday(timezone);
  const plan = useMemo(() => planCollectionsPeriod(view, today), [view, today]);
  const read = () => {
    const { financeReports } = requireBusinessApi(businessId);
    return Promise.all([...plan.buckets, plan.previous].map((range) => financeReports.summary(range)));
  };
  const reports = useOnlineQuery(read, [businessId, view, today], { onlyFollows: true });
  useScreenRefreshSlot(reports);
  return { view, setView, plan, reports };
}
