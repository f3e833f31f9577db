/*
 * Builds the tab bar from the role that the account has in the selected gym. The selected id picks
 * a membership, its role decides the visible flags, and these filter the buttons passed to
 * `TabBar`. The screens are registered from the full `TABS` list, so hiding a button doesn't
 * remove its route.
 */
import { Tabs } from "expo-router/js-tabs";
import { useSyncExternalStore } from "react";
import type { Membership } from "@/auth/read-account";
import { getSelectedBusinessId, subscribeSelectedBusinessId } from "@/auth/selected-gym";
import { useKnownStaffSession } from "@/auth/use-staff-session";
import { type TabVisibility, tabVisibility } from "@/features/frame/role-rights";
import { AboveTabs } from "@/features/frame/safe-place";
import { useAccount } from "@/features/frame/use-account";
import { usePhotoCutShort } from "@/features/members/photos/use-photo-cut-short";
import { useThemeColors } from "@/ui/theme/theme";
import { TabBar, type TabButton } from "./tab-bar";
import { useOnlyGym } from "./use-only-gym";

/**
 * `route` has to equal the name of a screen in this navigator, and `flag` the key in
 * `TabVisibility` that shows or hides its button. The order here is also the order of the buttons.
 */
const TABS: readonly (TabButton & { flag: keyof TabVisibility })[] = [
  { route: "index", flag: "today", title: "Today", icon: "home-outline" },
  { route: "members", flag: "members", title: "Members", icon: "people-outline" },
  { route: "attendance", flag: "attendance", title: "Attendance", icon: "checkmark-circle-outline" },
  { route: "finance", flag: "finance", title: "Finance", icon: "wallet-outline" },
  { route: "more", flag: "more", title: "More", icon: "menu-outline" },
];

/** The tab bar. A tab that the role may not see loses its button, while links still reach its screens. */
export function StaffTabsLayout() {
  const colors = useThemeColors();
  const selectedId = useSyncExternalStore(subscribeSelectedBusinessId, getSelectedBusinessId, getSelectedBusinessId);
  const memberships = useMemberships();
  useOnlyGym(memberships);
  usePhotoCutShort();

  // The role is undefined while the memberships are unknown, no gym is selected or the selected
  // one isn't among them; `tabVisibility` decides for that case too.
  const visible = tabVisibility(memberships.find((membership) => membership.business_id === selectedId)?.role);
  const buttons = TABS.filter(({ flag }) => visible[flag]);
  return (
    <AboveTabs value={true}>
      <Tabs
        backBehavior="history"
        screenOptions={{ headerShown: false, sceneStyle: { backgroundColor: colors.background } }}
        tabBar={(bar) => <TabBar {...bar} buttons={buttons} />}
      >
        {TABS.map(({ route, title }) => (
          <Tabs.Screen key={route} name={route} options={{ title }} />
        ))}
      </Tabs>
    </AboveTabs>
  );
}

/**
 * One shared array, so that the value keeps its identity between renders while no memberships are
 * known.
 */
const NONE: readonly Membership[] = [];

/** Empty until the server has named them, and as long as it can't be asked. */
function useMemberships(): readonly Membership[] {
  const { status } = useKnownStaffSession().state;
  // An offline session counts as signed in as well.
  const signedIn = status === "signed-in" || status === "signed-in-offline";
  const me = useAccount(signedIn);
  return me.status === "ready" && me.data?.ok ? me.data.data.memberships : NONE;
}
