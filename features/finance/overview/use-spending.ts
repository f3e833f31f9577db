/*
 * Turns the current day of the business into a date range, asks the server for the money summary
 * of that range, and returns the plan beside the query.
 */
import { useMemo } from "react";
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { useBusinessToday } from "@/features/frame/use-business-today";
import { useOnlineQuery } from "@/ui/loading/online-query";
import { useScreenRefreshSlot } from "@/ui/loading/screen-refresh";
import { planSpendingYear } from "./spending-year";

/** Twelve calendar months of money in and out, up to today. */
export function useSpending(businessId: string, timezone: string) {
  const today = useBusinessToday(timezone);
  const plan = useMemo(() => planSpendingYear(today), [today]);
  const { from, to } = plan;
  // The dependencies name what the request is built from, the business and both ends of the range.
  const summary = useOnlineQuery(() => requireBusinessApi(businessId).financeReports.spendingSummary({ from, to }), [businessId, from, to]);
  useScreenRefreshSlot(summary);
  return { plan, summary };
}
