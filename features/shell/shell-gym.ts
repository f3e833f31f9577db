import { useEffect, useSyncExternalStore } from "react";
import type { Membership } from "@/auth/read-account";
import { resolveBusinessId, setSelectedBusinessId, subscribeSelectedBusinessId } from "@/auth/selected-gym";
import { useLatest } from "@/ui/loading/latest";

/**
 * The gym that an online screen works in: the one its link names, else the selected one. A link selects its gym when the
 * screen opens. From then on the selection leads, and the link follows it (`FollowGym`); comparing the two instead would let them
 * chase each other.
 */
export function useShellGym(memberships: readonly Membership[], routeBusinessId: string | null): Membership | undefined {
  const ids = memberships.map((membership) => membership.business_id);
  // Read through the subscription: the selection is no value that a drawing could compare.
  const businessId = useSyncExternalStore(subscribeSelectedBusinessId, () => resolveBusinessId(routeBusinessId, ids));
  const latest = useLatest(ids);
  useEffect(() => {
    if (routeBusinessId !== null && latest.current.includes(routeBusinessId)) setSelectedBusinessId(routeBusinessId);
  }, [routeBusinessId, latest]);
  return memberships.find((membership) => membership.business_id === businessId);
}
