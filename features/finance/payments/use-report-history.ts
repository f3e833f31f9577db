/*
 * Loads the history of one report and depends on both ids, so another business or report has its
 * own read.
 */
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { useOnlineQuery } from "@/ui/loading/online-query";

export function useReportHistory(businessId: string, reportId: string) {
  return useOnlineQuery(() => requireBusinessApi(businessId).membershipPayments.history({ reportId }), [businessId, reportId]);
}
