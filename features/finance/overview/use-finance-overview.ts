import type { FinanceSectionContext } from "@/features/finance/finance-section-context";
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { useBusinessProfileInfo } from "@/features/finance/kit/business-profile-info";
import { reportPresets } from "@/features/finance/kit/figures/report-days";
import { useBusinessToday } from "@/features/frame/use-business-today";
import { useSignalledQuery } from "@/ui/loading/use-signalled-query";

/** The reads of the last 30 days at the gym, each with a state of its own. With another `signal` they are read again. */
export function useFinanceOverview({ businessId, role }: FinanceSectionContext, signal: number) {
  const profile = useBusinessProfileInfo(businessId);
  const timezone = profile.timezone ?? "UTC";
  const today = useBusinessToday(timezone);
  const { from, to } = reportPresets(today).find(({ key }) => key === "last-30")!;
  const reports = () => requireBusinessApi(businessId).financeReports;
  const totals = useSignalledQuery(signal, () => reports().summary({ from, to }), [businessId, from, to]);
  const daily = useSignalledQuery(signal, () => reports().collectedByDay({ from, to }), [businessId, from, to]);
  const plans = useSignalledQuery(signal, () => reports().collectedByPlan({ from, to }), [businessId, from, to]);
  // The server refuses everybody else.
  const opening = useSignalledQuery(signal, () => (role === "owner" ? requireBusinessApi(businessId).openingBalances.list() : null), [businessId, role]);
  return { currency: profile.currency, timezone, totals, daily, plans, openingTotals: opening.data?.totals ?? null };
}
