import { useEffect } from "react";
import { addSyncListener } from "@/data/local/sync/sync-state";
import { readScopeForBusiness } from "@/data/outbox/outbox-db";
import { useAsync } from "@/ui/loading/use-async";

/** The account that this phone's copy of a gym belongs to; null without a copy. Give the component the gym as its key. */
export function useSavedScope(businessId: string): { accountId: string | null; isLoading: boolean } {
  const { reload, ...scope } = useAsync(() => readScopeForBusiness(businessId), []);
  const accountId = (scope.status === "ready" && scope.data?.accountId) || null;
  // The gym may have been chosen only now: the tab behind this screen then brings its copy.
  useEffect(() => (accountId ? undefined : addSyncListener(reload)), [accountId, reload]);
  return { accountId, isLoading: scope.status === "loading" };
}
