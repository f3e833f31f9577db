/*
 * Reads the finance grants of one business as worded rows and ties the query to the screen's
 * refresh.
 */
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { type OnlineQueryState, useOnlineQuery } from "@/ui/loading/online-query";
import { useScreenRefreshSlot } from "@/ui/loading/screen-refresh";
import { type FinanceHolder, listFinanceHolders } from "./finance-holders";

export function useFinanceHolders(businessId: string): OnlineQueryState<FinanceHolder[]> {
  // requireBusinessApi runs inside the async function, so if it throws, the query fails and not
  // the render.
  const holders = useOnlineQuery(async () => listFinanceHolders(await requireBusinessApi(businessId).financeCapabilities.list()), [businessId]);
  useScreenRefreshSlot(holders);
  return holders;
}
