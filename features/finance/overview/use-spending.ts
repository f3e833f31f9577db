import { useMemo } from "react";
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { businessToday } from "@/features/finance/kit/figures/report-days";
import { useOnlineQuery } from "@/ui/loading/online-query";
import { planSpendingYear } from "./spending-year";

/** Twelve calendar months of money in and out, up to today. */
export function useSpending(businessId: string, timezone: string) {
  const plan = useMemo(() => planSpendingYear(businessToday(timezone)), [timezone]);
  const { from, to } = plan;
  const summary = useOnlineQuery(() => requireBusinessApi(businessId).financeReports.spendingSummary({ from, to }), [businessId, from, to]);
  return { plan, summary };
}
