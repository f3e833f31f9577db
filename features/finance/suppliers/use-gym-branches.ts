/*
 * Ties the list read of one business's branches to the caller's signal, with the business id as
 * the query's only dependency.
 */
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { useSignalledQuery } from "@/ui/loading/use-signalled-query";
import type { SupplierSection } from "./use-suppliers-section";

/** The branches that are open. */
export function useGymBranches({ context: { businessId }, signal }: Pick<SupplierSection, "context" | "signal">) {
  return useSignalledQuery(signal, () => requireBusinessApi(businessId).branches.list(), [businessId]);
}
