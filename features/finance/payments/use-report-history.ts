import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { useSignalledQuery } from "@/ui/loading/use-signalled-query";

export function useReportHistory(businessId: string, { reportId, signal }: { reportId: string; signal: number }) {
  return useSignalledQuery(signal, () => requireBusinessApi(businessId).membershipPayments.history({ reportId }), [businessId, reportId]);
}
