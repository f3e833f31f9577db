import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { useSignalledQuery } from "@/ui/loading/use-signalled-query";

type Reading = { changes: number; signal: number; showsResolved: boolean };

/** The three lists of the section, each with a state of its own. */
export function usePaymentLists(businessId: string, { changes, signal, showsResolved }: Reading) {
  const api = () => requireBusinessApi(businessId);
  const queue = useSignalledQuery(signal, async () => (await api().membershipPayments.queue()).reports, [businessId, changes]);
  const followUps = useSignalledQuery(signal, async () => (await api().membershipPaymentFollowUps.queue()).reports, [businessId, changes]);
  // Read anew at each toggle, since it tells what others have closed.
  const resolved = useSignalledQuery(signal, async () => (await api().membershipPayments.resolvedReports()).reports, [businessId, showsResolved, changes]);
  return { queue, followUps, resolved };
}

export type PaymentLists = ReturnType<typeof usePaymentLists>;
