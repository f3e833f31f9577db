/*
 * Starts the four reads behind the finance overview and returns them with the gym's currency and
 * time zone. The profile gives the time zone, which gives today and so the 30-day range shared by
 * three of the reads; opening balances depend on the role instead. Each read can load or fail
 * independently, yet one refresh reloads them all.
 */
import { PAYMENT_QUEUE_CAPABILITIES } from "@/contracts/team/finance-capability-keys";
import type { FinanceSectionContext } from "@/features/finance/finance-section-context";
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { useBusinessProfileInfo } from "@/features/finance/kit/business-profile-info";
import { reportPresets } from "@/features/finance/kit/figures/report-days";
import { holdsCapability } from "@/features/finance/kit/finance-capabilities";
import { useBusinessToday } from "@/features/frame/use-business-today";
import { useOnlineQuery } from "@/ui/loading/online-query";
import { useScreenRefreshSlot } from "@/ui/loading/screen-refresh";

/** The reads of the last 30 days at the gym, each with a state of its own; `totals` has all that waits for confirmation, however old. */
export function useFinanceOverview({ businessId, role, grants }: FinanceSectionContext) {
  const profile = useBusinessProfileInfo(businessId);
  const timezone = profile.timezone ?? "UTC";
  const today = useBusinessToday(timezone);
  // The assertion relies on a preset with the key "last-30"; without it this destructuring would
  // throw.
  const { from, to } = reportPresets(today).find(({ key }) => key === "last-30")!;
  // A function, so the API is looked up when a read runs and not while rendering.
  const reports = () => requireBusinessApi(businessId).financeReports;
  const seesPayments = PAYMENT_QUEUE_CAPABILITIES.some((capability) => holdsCapability(role, grants, capability));
  const readTotals = async () => {
    // Without the right no request is made, and the empty list passes through Promise.all as a
    // plain value. Otherwise the queue is requested before the summary is awaited, so both run
    // together.
    const queue = seesPayments ? requireBusinessApi(businessId).membershipPayments.queue() : { reports: [] };
    const [report, { reports: waiting }] = await Promise.all([reports().summary({ from, to }), queue]);
    return { ...report, waiting };
  };
  // seesPayments is among the keys because it changes what the read returns.
  const totals = useOnlineQuery(readTotals, [businessId, from, to, seesPayments]);
  const daily = useOnlineQuery(() => reports().collectedByDay({ from, to }), [businessId, from, to]);
  const plans = useOnlineQuery(() => reports().collectedByPlan({ from, to }), [businessId, from, to]);
  // The server refuses everybody else.
  const opening = useOnlineQuery(() => (role === "owner" ? requireBusinessApi(businessId).openingBalances.list() : null), [businessId, role]);
  useScreenRefreshSlot({
    reload: () => {
      for (const read of [totals, daily, plans, opening]) read.reload();
    },
  });
  return { currency: profile.currency, timezone, totals, daily, plans, opening };
}
