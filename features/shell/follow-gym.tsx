import type { Stack } from "expo-router";
import { CommonActions } from "expo-router/react-navigation";
import { type ComponentProps, type ReactNode, useEffect } from "react";
import { knownAccount } from "@/auth/read-account";
import { getSelectedBusinessId, isSwitchConfirmed, subscribeSelectedBusinessId } from "@/auth/selected-gym";
import { isSomethingEntered } from "@/ui/forms/screen-entries";

export type StackNavigation = Parameters<NonNullable<ComponentProps<typeof Stack>["layout"]>>[0]["navigation"];

/**
 * Around the screens of a tab, which stay built behind the other tabs. A link names the gym of its screen; when another one is chosen
 * they turn to it, so that staff never come back to the gym they left, or save something there.
 */
export function FollowGym({ navigation, children }: { navigation: StackNavigation; children: ReactNode }) {
  useEffect(() => {
    let before = getSelectedBusinessId();
    return subscribeSelectedBusinessId(() => {
      const businessId = getSelectedBusinessId();
      // An only gym is selected by itself: a link to one that is closed to its staff says so.
      const isChosen = before !== null || knownAccount()?.memberships.length !== 1;
      before = businessId;
      if (businessId === null || !isChosen) return;
      // A link asks nobody before it selects its gym.
      if (isSomethingEntered() && !isSwitchConfirmed(businessId)) return;
      const state = navigation.getState();
      const routes = routesIn(businessId, state.routes.slice(0, state.index + 1));
      navigation.dispatch(CommonActions.reset({ ...state, routes, index: routes.length - 1 } as typeof state));
    });
  }, [navigation]);
  return children;
}

type Route = { name: string; params?: object };

/** Lists and forms for something new turn to the gym, and open as they do without a link. Records can't, nor what is done to them: they go. */
function routesIn<Known extends Route>(businessId: string, routes: readonly Known[]): (Known | Route)[] {
  const isElsewhere = ({ params = {} }: Route) => "businessId" in params && params.businessId !== businessId;
  const kept = routes.filter((route) => !(route.name.includes("[") && isElsewhere(route)));
  if (kept.length === 0) return [{ name: "index", params: { businessId } }];
  return kept.map((route) => (isElsewhere(route) ? { ...route, params: { businessId } } : route));
}
