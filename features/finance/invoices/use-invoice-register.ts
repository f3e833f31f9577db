/*
 * Loads the invoice register of a business, anew for another businessId, and hands the query to
 * the screen's refresh slot.
 */
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { useOnlineQuery } from "@/ui/loading/online-query";
import { useScreenRefreshSlot } from "@/ui/loading/screen-refresh";

export function useInvoiceRegister(businessId: string) {
  const register = useOnlineQuery(() => requireBusinessApi(businessId).membershipInvoices.list(), [businessId]);
  useScreenRefreshSlot(register);
  return register;
}
