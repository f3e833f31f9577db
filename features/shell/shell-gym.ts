import { useNavigation } from "expo-router";
import { useEffect, useSyncExternalStore } from "react";
import type { Membership } from "@/auth/read-account";
import { getSelectedBusinessId, resolveBusinessId, setSelectedBusinessId, subscribeSelectedBusinessId } from "@/auth/selected-gym";
import { useLatest } from "@/ui/loading/latest";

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

  const isOwn = (id: string | null) => memberships.some((membership) => membership.business_id === id);
  const latest = useLatest({ isOwn, setParams: navigation.setParams, routeBusinessId });

  useEffect(() => {
    if (latest.current.isOwn(routeBusinessId)) setSelectedBusinessId(routeBusinessId!);
  }, [routeBusinessId, latest]);

  useEffect(
    () =>
      subscribeSelectedBusinessId(() => {
        const selected = getSelectedBusinessId();
        const screen = latest.current;
        if (screen.routeBusinessId === null || screen.routeBusinessId === selected || !screen.isOwn(selected)) return;
        // The screen's own navigation: the global one would change the screen in front.
        screen.setParams({ businessId: selected } as never);
      }),
    [latest],
  );

  return memberships.find((membership) => membership.business_id === businessId);
}
