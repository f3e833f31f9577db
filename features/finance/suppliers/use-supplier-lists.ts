import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { useSignalledQuery } from "@/ui/loading/use-signalled-query";
import type { SupplierSection } from "./use-suppliers-section";

/** What single tabs and forms of the section read; `useSuppliersSection` has the lists that all of them need. */

type Asking = Pick<SupplierSection, "context" | "signal">;

/** The branches that are open. */
export function useGymBranches({ context: { businessId }, signal }: Asking) {
  return useSignalledQuery(signal, () => requireBusinessApi(businessId).branches.list(), [businessId]);
}

export function usePayouts({ context: { businessId }, signal }: Asking) {
  return useSignalledQuery(signal, async () => (await requireBusinessApi(businessId).supplierFinance.payouts.list()).payouts, [businessId]);
}

export function useCredits({ context: { businessId }, signal }: Asking) {
  return useSignalledQuery(signal, async () => (await requireBusinessApi(businessId).supplierFinance.credits.list()).credits, [businessId]);
}

export function useClaims({ context: { businessId }, signal }: Asking) {
  return useSignalledQuery(signal, async () => (await requireBusinessApi(businessId).supplierFinance.claims.list()).claims, [businessId]);
}
