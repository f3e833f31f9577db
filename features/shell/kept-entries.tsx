import type { BottomTabNavigationProp } from "expo-router/js-tabs";
import type { NavigationProp, ParamListBase } from "expo-router/react-navigation";
import { type ReactElement, useEffect, useState } from "react";
import { isSomethingEntered, ScreenEntries } from "@/ui/forms/screen-entries";

type KeptEntriesProps = { navigation: NavigationProp<ParamListBase>; children: ReactElement };

/**
 * Around each screen of a tab. A press on the open tab leads back to its first screen, and that tab stands right below the buttons of
 * forms: while something is entered on the screen in front, the press does nothing.
 */
export function KeptEntries({ navigation, children }: KeptEntriesProps) {
  const [entries] = useState(() => new Set<() => boolean>());
  useEffect(
    () =>
      navigation.getParent<BottomTabNavigationProp<ParamListBase>>()?.addListener("tabPress", (press) => {
        if (navigation.isFocused() && isSomethingEntered(entries)) press.preventDefault();
      }),
    [navigation, entries],
  );
  return <ScreenEntries value={entries}>{children}</ScreenEntries>;
}
