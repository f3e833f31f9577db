import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { useOnlineQuery } from "@/ui/loading/online-query";
import { useScreenRefreshSlot } from "@/ui/loading/screen-refresh";

/** The three lists of the section, each with a state of its own. */
export function usePaymentLists(businessId: string, showsResolved: boolean) {
  const api = () => requireBusinessApi(businessId);
  const queue = useOnlineQuery(async () => (await api().membershipPayments.queue()).reports, [businessId]);
  const followUps = useOnlineQuery(async () => (await api().membershipPaymentFollowUps.queue()).reports, [businessId]);
  // Read anew at each toggle, since it tells what others have closed.
  const resolved = useOnlineQuery(async () => (await api().membershipPayments.resolvedReports()).reports, [businessId, showsResolved]);
  useScreenRefreshSlot({
    reload: () => {
      for (const list of [queue, followUps, resolved]) list.reload();
    },
  });
  return { queue, followUps, resolved };
}

export type PaymentLists = ReturnType<typeof usePaymentLists>;
