import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { useSignalledQuery } from "@/ui/loading/use-signalled-query";

export function useInvoiceRegister(businessId: string, { changes, signal }: { changes: number; signal: number }) {
  return useSignalledQuery(signal, () => requireBusinessApi(businessId).membershipInvoices.list(), [businessId, changes]);
}
