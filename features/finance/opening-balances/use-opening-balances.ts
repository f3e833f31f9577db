import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { useSignalledQuery } from "@/ui/loading/use-signalled-query";

export function useOpeningBalances(businessId: string, { changes, signal }: { changes: number; signal: number }) {
  return useSignalledQuery(signal, () => requireBusinessApi(businessId).openingBalances.list(), [businessId, changes]);
}
