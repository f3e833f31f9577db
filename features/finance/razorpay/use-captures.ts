/*
 * Reads the intake status, the collection mode and the captures of one gym as separate queries, so
 * that each can load or fail by itself. A refresh of the screen reloads all three. For anybody but
 * the owner the intake resolves to null without a request.
 */
import type { FinanceSectionContext } from "@/features/finance/finance-section-context";
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { useOnlineQuery } from "@/ui/loading/online-query";
import { useScreenRefreshSlot } from "@/ui/loading/screen-refresh";

export function useCaptures({ businessId, role }: FinanceSectionContext) {
  const api = () => requireBusinessApi(businessId);
  // The server tells it to the owner only.
  const intake = useOnlineQuery(() => (role === "owner" ? api().razorpayPayments.status() : null), [businessId, role]);
  const collection = useOnlineQuery(() => api().paymentCollection.get(), [businessId]);
  const captures = useOnlineQuery(async () => (await api().razorpayPayments.captures.list()).captures, [businessId]);
  useScreenRefreshSlot({
    reload: () => {
      for (const read of [intake, collection, captures]) read.reload();
    },
  });
  return { intake, collection, captures };
}
