import { useNavigation } from "expo-router";
import { useEffect } from "react";
import { getSelectedBusinessId, subscribeSelectedBusinessId, useScreenBusinessId } from "@/auth/selected-gym";
import { useLatest } from "@/ui/loading/latest";

/**
 * The gym of the Members tab: the one that its link names, else the selected one. The tab stays built behind the others, so
 * its link follows when another gym is chosen there; staff would come back to the members of the gym they left, or add one to it.
 */
export function useMembersGym(routeBusinessId: unknown): string | null {
  const navigation = useNavigation();
  const latest = useLatest({ isLinked: typeof routeBusinessId === "string", setParams: navigation.setParams });
  useEffect(
    () =>
      subscribeSelectedBusinessId(() => {
        const businessId = getSelectedBusinessId();
        if (latest.current.isLinked && businessId !== null) latest.current.setParams({ businessId } as never);
      }),
    [latest],
  );
  return useScreenBusinessId(routeBusinessId);
}
