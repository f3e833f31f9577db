/*
 * Offers a gym's branch list from two separate reads, the phone's copy and the server's list.
 */
import { gymApi } from "@/api/gym-api";
import { readLocalBranches, withScopeReader } from "@/data/local/readers";
import type { StaffSyncState } from "@/features/shell/sync/staff-sync";
import { useOnlineQuery } from "@/ui/loading/online-query";
import { useCopyRead } from "./use-copy-read";

type GymBranchesSource = { businessId: string; accountId: string | null; sync: StaffSyncState | null };

/** The gym's branches, on this phone first; null while there are none to show. */
export function useGymBranches({ businessId, accountId, sync }: GymBranchesSource) {
  const saved = useCopyRead({ accountId, sync, read: (owner) => withScopeReader(owner, businessId, readLocalBranches) }, [businessId]);
  const live = useOnlineQuery(() => gymApi(businessId).branches.list(), [businessId]);
  // A copy that isn't null wins even after the server has answered. Loading is true while either
  // read is, so branches may be there already; reload asks only the server.
  return { branches: saved.data ?? live.data, isLoading: [saved, live].some(({ status }) => status === "loading"), reload: live.reload };
}
