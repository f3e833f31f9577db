import { usePathname } from "expo-router";
import type { Tabs } from "expo-router/js-tabs";
import { type ComponentProps, useEffect, useRef } from "react";
import { StyleSheet, Text, useWindowDimensions, View } from "react-native";
import { noteTabBarHeight } from "@/features/frame/banner-place";
import { loadScreen } from "@/features/frame/load-screens";
import { openInNewBuild } from "@/features/frame/new-build";
import { useWaitingScreen } from "@/platform/page/screen-code";
import { useTyping } from "@/platform/page/use-typing";
import { WrapRow } from "@/ui/blocks/wrap-row";
import { useIsLargeText } from "@/ui/text/text-scale";
import { ThemedText } from "@/ui/text/themed-text";
import { Icon, type IconName } from "@/ui/theme/icon";
import { Pressable } from "@/ui/theme/pressable";
import { fontFamilies, useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";

export type TabButton = { route: "index" | "members" | "attendance" | "finance" | "more"; title: string; icon: IconName };

type RouterTabBar = Parameters<NonNullable<ComponentProps<typeof Tabs>["tabBar"]>>[0];

/** A screen that is lower has no room for the tabs beside a keyboard. */
const LOW_SCREEN = 480;

/** One button for each given tab. With large text only the open tab shows its name, so that the bar keeps to one row. */
export function TabBar({ buttons, state, emitter, navigateToTab, insets }: { buttons: readonly TabButton[] } & RouterTabBar) {
  const colors = useThemeColors();
  const pathname = usePathname();
  const isLargeText = useIsLargeText();
  const { height } = useWindowDimensions();
  const waiting = useWaitingScreen(pathname, loadScreen);
  const givesWay = useTyping() && height < LOW_SCREEN;
  const frontKey = state.routes[state.index]?.key;
  const wanted = useRef<string | null>(null);
  useEffect(
    () => () => {
      wanted.current = null;
    },
    [],
  );
  const open = (key: string, route: TabButton["route"]) => {
    wanted.current = key;
    // The tab's own screens hear of it too: a press on the open tab leads back to its first one (`WayBack`).
    const press = emitter.emit({ type: "tabPress", target: key, canPreventDefault: true });
    if (press.defaultPrevented || key === frontKey) return;
    const path = route === "index" ? "/staff/live" : (`/staff/live/${route}` as const);
    const loading = loadScreen(path);
    // A moment, so that the screen shows at once and whole; a slow network shows the empty tab first.
    void Promise.race([loading, new Promise((resolve) => setTimeout(resolve, 80))]).then(() => wanted.current === key && navigateToTab(key));
    // The router doesn't follow to a tab whose frame is gone too.
    void loading.then((isHere) => {
      if (!isHere && wanted.current === key) void openInNewBuild(path);
    });
  };
  return (
    <View role="navigation" style={[{ backgroundColor: colors.panel, paddingBottom: insets.bottom }, givesWay && styles.away]}>
      {waiting && <WaitingNote text={WAITING[waiting]} />}
      <WrapRow
        gap={0}
        role="tablist"
        onLayout={({ nativeEvent }) => noteTabBarHeight(nativeEvent.layout.height)}
        style={[styles.bar, { borderTopColor: colors.line }]}
      >
        {buttons.map(({ route, title, icon }) => {
          const key = state.routes.find((tab) => tab.name === route)?.key;
          if (key === undefined) return null;
          const color = key === frontKey ? colors.accent : colors.muted;
          return (
            <Pressable
              key={route}
              role="tab"
              aria-label={title}
              aria-selected={key === frontKey}
              onPress={() => open(key, route)}
              style={({ pressed }) => [styles.tab, pressed && styles.pressed]}
            >
              <Icon name={icon} size={24} color={color} />
              {isLargeText && key !== frontKey ? null : <Text style={[styles.label, { color }]}>{title}</Text>}
            </Pressable>
          );
        })}
      </WrapRow>
    </View>
  );
}

const WAITING = {
  network: "Needs internet. This screen opens when the connection is back.",
  "new build": "This screen comes with a newer version. Save what you have entered, then open it again.",
};

function WaitingNote({ text }: { text: string }) {
  const colors = useThemeColors();
  return (
    <ThemedText kind="label" aria-live="polite" style={[styles.waiting, { backgroundColor: colors.soft }]}>
      {text}
    </ThemedText>
  );
}

const styles = StyleSheet.create({
  waiting: { textAlign: "center", padding: spacingTokens.sm },
  bar: { borderTopWidth: 1 },
  tab: { flexGrow: 1, minWidth: 44, minHeight: 56, alignItems: "center", justifyContent: "center", gap: 2, paddingVertical: 6 },
  away: { display: "none" },
  pressed: { opacity: 0.6 },
  // Five of them share the narrowest screen evenly.
  label: { minWidth: 62, textAlign: "center", fontFamily: fontFamilies.medium, fontSize: 11, lineHeight: 14 },
});
