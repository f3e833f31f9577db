import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { type AmendableQuery, useOnlineQuery } from "@/ui/loading/online-query";
import { useScreenRefreshSlot } from "@/ui/loading/screen-refresh";
import type { SupplierApi } from "./supplier-records";

/** A list of the section, which a pull reads again, too. */
export function useSupplierList<List>(businessId: string, read: (api: SupplierApi) => Promise<List>): AmendableQuery<List> {
  const list = useOnlineQuery(() => read(requireBusinessApi(businessId).supplierFinance), [businessId]);
  useScreenRefreshSlot(list);
  return list;
}

export const usePayouts = (businessId: string) => useSupplierList(businessId, async ({ payouts }) => (await payouts.list()).payouts);

/** The branches that are open. */
export function useGymBranches(businessId: string) {
  return useOnlineQuery(() => requireBusinessApi(businessId).branches.list(), [businessId]);
}

/** Closed ones too, which keep their past money. */
export function useAllBranches(businessId: string) {
  return useOnlineQuery(() => requireBusinessApi(businessId).branches.history(), [businessId]);
}
