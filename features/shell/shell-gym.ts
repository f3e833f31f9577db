import { useNavigation } from "expo-router";
import { useEffect, useSyncExternalStore } from "react";
import { getSelectedBusinessId, resolveBusinessId, setSelectedBusinessId, subscribeSelectedBusinessId } from "@/data/live/selected-gym";
import type { Membership } from "./read-me";

/**
 * The gym that an online screen works in: the one its link names, else the selected one. A link selects its gym when the
 * screen opens. From then on the selection leads, and the screen's link follows each change of it; comparing the two
 * instead would let them chase each other.
 */
export function useShellGym(memberships: readonly Membership[], routeBusinessId: string | null): Membership | undefined {
  const navigation = useNavigation();
  // Read through the subscription: the selection is no value that a drawing could compare.
  const businessId = useSyncExternalStore(subscribeSelectedBusinessId, () =>
    resolveBusinessId(
      routeBusinessId,
      memberships.map((membership) => membership.business_id),
    ),
  );

  useEffect(() => {
    const isOwn = (id: string | null) => memberships.some((membership) => membership.business_id === id);
    if (routeBusinessId === null) return;
    if (isOwn(routeBusinessId)) setSelectedBusinessId(routeBusinessId);
    return subscribeSelectedBusinessId(() => {
      const selected = getSelectedBusinessId();
      // The screen's own navigation: the global one would change the screen in front.
      if (selected !== routeBusinessId && isOwn(selected)) navigation.setParams({ businessId: selected } as never);
    });
  }, [memberships, routeBusinessId, navigation]);

  return memberships.find((membership) => membership.business_id === businessId);
}
