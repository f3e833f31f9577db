import { type Href, useNavigation, useRouter } from "expo-router";
import type { BottomTabNavigationProp } from "expo-router/js-tabs";
import { CommonActions, type ParamListBase } from "expo-router/react-navigation";
import { createContext, type ReactElement, type ReactNode, use, useEffect, useState } from "react";
import { getSelectedBusinessId } from "@/auth/selected-gym";
import { type Entry, isSomethingEntered, ScreenEntries } from "@/ui/forms/screen-entries";
import type { StackNavigation } from "./follow-gym";

/** What is entered on each screen of a tab, by the key of its route. */
const TabEntries = createContext(new Map<string, Set<Entry>>());

/**
 * Around the screens of a tab. A press on the open tab leads back to the tab's own first screen, also where a link has opened the tab
 * elsewhere, but never past a screen on which something is entered: the tab stands right below the buttons of forms. On the screen in
 * front such a press only shows where.
 */
export function WayBack({ navigation, children }: { navigation: StackNavigation; children: ReactNode }) {
  const [entries] = useState(() => new Map<string, Set<Entry>>());
  useEffect(
    () =>
      navigation.getParent<BottomTabNavigationProp<ParamListBase>>()?.addListener("tabPress", (press) => {
        if (!navigation.isFocused()) return;
        // The router's own way back knows nothing of entries.
        press.preventDefault();
        const state = navigation.getState();
        const open = state.routes.slice(0, state.index + 1);
        const heldOn = ({ key }: { key: string }) => [...(entries.get(key) ?? [])].find(({ isHeld }) => isHeld());
        const last = open.findLastIndex(heldOn);
        const routes = last >= 0 ? open.slice(0, last + 1) : isOwn(open[0]) ? open.slice(0, 1) : [{ name: "index" }];
        if (routes.at(-1) === open.at(-1)) heldOn(open.at(-1)!)?.show();
        else navigation.dispatch(CommonActions.reset({ ...state, routes, index: routes.length - 1 } as typeof state));
      }),
    [navigation, entries],
  );
  return <TabEntries value={entries}>{children}</TabEntries>;
}

/** Whether it is the tab's own first screen, for the selected gym. */
function isOwn(first: { name: string; params?: object } | undefined): boolean {
  const { businessId } = (first?.params ?? {}) as { businessId?: string };
  return first?.name === "index" && (!businessId || (getSelectedBusinessId() ?? businessId) === businessId);
}

/** Around each screen of a tab. */
export function KeptEntries({ route: { key }, children }: { route: { key: string }; children: ReactElement }) {
  const [entries] = useState(() => new Set<Entry>());
  const ofTab = use(TabEntries);
  useEffect(() => {
    ofTab.set(key, entries);
    return () => void ofTab.delete(key);
  }, [ofTab, key, entries]);
  return <ScreenEntries value={entries}>{children}</ScreenEntries>;
}

/** For a button of a screen that leads back to the tab's list: the list opens anew above whatever is entered on the way there. */
export function useBackToList(): (list: Href) => void {
  const router = useRouter();
  const navigation = useNavigation();
  const entries = use(TabEntries);
  return (list) => {
    const { routes = [], index = 0 } = navigation.getState() ?? {};
    const below = routes.slice(0, index);
    const passed = below.slice(below.findLastIndex(({ name }) => name === "index") + 1);
    if (passed.some(({ key }) => isSomethingEntered(entries.get(key) ?? null))) router.push(list);
    else router.dismissTo(list);
  };
}
