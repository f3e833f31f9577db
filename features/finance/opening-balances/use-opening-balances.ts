/*
 * Loads a business's opening balances and gives the same query to the screen's refresh slot and to
 * the caller.
 */
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { useOnlineQuery } from "@/ui/loading/online-query";
import { useScreenRefreshSlot } from "@/ui/loading/screen-refresh";

export function useOpeningBalances(businessId: string) {
  const balances = useOnlineQuery(() => requireBusinessApi(businessId).openingBalances.list(), [businessId]);
  useScreenRefreshSlot(balances);
  return balances;
}
