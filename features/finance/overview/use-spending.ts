import { useMemo } from "react";
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { useBusinessToday } from "@/features/frame/use-business-today";
import { useSignalledQuery } from "@/ui/loading/use-signalled-query";
import { planSpendingYear } from "./spending-year";

/** Twelve calendar months of money in and out, up to today. */
export function useSpending(businessId: string, timezone: string, signal: number) {
  const today = useBusinessToday(timezone);
  const plan = useMemo(() => planSpendingYear(today), [today]);
  const { from, to } = plan;
  const summary = useSignalledQuery(signal, () => requireBusinessApi(businessId).financeReports.spendingSummary({ from, to }), [businessId, from, to]);
  return { plan, summary };
}
