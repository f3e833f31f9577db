import type { FinanceSectionContext } from "@/features/finance/finance-section-context";
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { useOnlineQuery } from "@/ui/loading/online-query";
import { useSignalledQuery } from "@/ui/loading/use-signalled-query";

export function useCaptures({ businessId, role }: FinanceSectionContext, { changes, signal }: { changes: number; signal: number }) {
  const api = () => requireBusinessApi(businessId);
  // The server tells it to the owner only.
  const intake = useOnlineQuery(() => (role === "owner" ? api().razorpayPayments.status() : null), [businessId, role]);
  const collection = useOnlineQuery(() => api().paymentCollection.get(), [businessId]);
  const captures = useSignalledQuery(signal, async () => (await api().razorpayPayments.captures.list()).captures, [businessId, changes]);
  return { intake, collection, captures };
}
