import { readScopeForBusiness } from "@/data/outbox/outbox-db";
import { useAsync } from "@/ui/loading/use-async";

/** The account that this phone's copy of a gym belongs to; null without a copy. Give the component the gym as its key. */
export function useSavedScope(businessId: string): { accountId: string | null; isLoading: boolean } {
  const scope = useAsync(() => readScopeForBusiness(businessId), []);
  return { accountId: (scope.status === "ready" && scope.data?.accountId) || null, isLoading: scope.status === "loading" };
}
