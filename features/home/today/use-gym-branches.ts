import { readLocalBranches, withScopeReader } from "@/data/local/readers";
import type { StaffSyncState } from "@/features/shell/sync/staff-sync";
import { useFocusReload } from "@/ui/loading/focus-reload";
import { useLastKnown } from "@/ui/loading/last-known";
import { useAsync } from "@/ui/loading/use-async";
import { readGym } from "./read-gym";

type GymBranchesSource = { businessId: string; accountId: string | null; sync: StaffSyncState | null };

/** The gym's branches, on this phone first; null while there are none to show. */
export function useGymBranches({ businessId, accountId, sync }: GymBranchesSource) {
  const hasSnapshot = sync?.snapshot?.hasSnapshot ?? false;
  const local = useAsync(
    async () => (accountId && hasSnapshot ? withScopeReader(accountId, businessId, readLocalBranches) : null),
    [accountId, businessId, hasSnapshot, sync?.snapshot?.cursor],
  );
  const live = useAsync(() => readGym(businessId, (gym) => gym.branches.list()), [businessId]);
  useFocusReload(() => {
    local.reload();
    live.reload();
  });
  const read = (local.status === "ready" ? local.data : null) ?? (live.status === "ready" && live.data.ok ? live.data.data : null);
  const isLoading = local.status === "loading" || live.status === "loading";
  return { branches: useLastKnown(read, isLoading), isLoading, reload: live.reload };
}
