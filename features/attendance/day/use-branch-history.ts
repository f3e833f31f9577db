import { gymApi } from "@/api/gym-api";
import { useOnlineQuery } from "@/ui/loading/online-query";
import { useScreenRefreshSlot } from "@/ui/loading/screen-refresh";
import { useLastGood } from "./use-last-good";

/** The gym's branches, closed ones too. What was read last outlives a return to the tab without a network. */
export function useBranchHistory(businessId: string) {
  const query = useOnlineQuery(() => gymApi(businessId).branches.history(), [businessId]);
  useScreenRefreshSlot({ reload: query.reload });
  return { query, branches: useLastGood(query) };
}
