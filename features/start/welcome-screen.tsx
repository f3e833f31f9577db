/*
 * Shows the introduction pages in a sideways pager, with a row of dots and a button that leads to
 * the staff login. The scroll position decides which page counts as current: a swipe or a press on
 * a dot moves the pager, its scroll events go through pageAt, and the resulting index colours the
 * dots. A press on a dot therefore does not set the page itself. The button marks the first launch
 * as seen before it opens the login.
 */
import { use, useRef, useState } from "react";
import { ScrollView, type ScrollViewInstance, StyleSheet, useWindowDimensions, View } from "react-native";
import { SafeAreaInsetsContext, SafeAreaView } from "react-native-safe-area-context";
import { openScreen } from "@/features/frame/open-screen";
import { ActionButton } from "@/ui/blocks/action-button";
import { Panel } from "@/ui/blocks/panel";
import { ThemedText } from "@/ui/text/themed-text";
import { Pressable } from "@/ui/theme/pressable";
import { useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";
import { markFirstLaunchSeen } from "./first-launch";
import { StartText } from "./start-shell";

/**
 * The titles double as React keys and as the spoken names of the dots, so they must stay unique.
 * The length also bounds what pageAt may return.
 */
const PAGES = [
  { title: "Check members in, fast", body: "Look up any member and record their arrival in seconds. Tovrek Gym is built for the front desk." },
  { title: "Take payments on the spot", body: "Record cash payments and follow up what is still pending, all from your phone." },
  { title: "Keeps working offline", body: "Your gym downloads after sign-in. When the network drops, saves queue on this phone and send later." },
] as const;

/** Shown until "Get started" was pressed once on this phone. */
export function WelcomeScreen() {
  const colors = useThemeColors();
  const window = useWindowDimensions();
  const insets = use(SafeAreaInsetsContext);
  // A page must be exactly as wide as the pager, or pageAt and the dots' index * width would drift
  // from what is on screen. The safe area view pads both sides, so the insets come off: a window
  // of 844 with 47 on each side leaves 750. Without a provider the insets are null and count as 0.
  const width = window.width - (insets?.left ?? 0) - (insets?.right ?? 0);
  const [page, setPage] = useState(0);
  const [opening, setOpening] = useState(false);
  const pager = useRef<ScrollViewInstance>(null);

  // The flag goes up before the first wait, so the button is already disabled while the mark is
  // stored and the login opens.
  async function getStarted(): Promise<void> {
    setOpening(true);
    await markFirstLaunchSeen();
    await openScreen("/staff/login");
  }

  return (
    <SafeAreaView role="main" style={[styles.screen, { backgroundColor: colors.background }]}>
      <ThemedText kind="title" role="heading" aria-level={1} style={styles.title}>
        Tovrek Gym
      </ThemedText>
      {/* With large text the pages are taller than the room between heading and button. */}
      <ScrollView style={styles.room}>
        <ScrollView
          ref={pager}
          horizontal
          pagingEnabled
          // The arrow keys turn the pages.
          tabIndex={0}
          showsHorizontalScrollIndicator={false}
          // Browsers do not tell when a swipe comes to rest.
          onScroll={({ nativeEvent }) => setPage(pageAt(nativeEvent.contentOffset.x, width))}
          scrollEventThrottle={50}
        >
          {PAGES.map(({ title, body }) => (
            <View key={title} style={{ width }}>
              <View style={styles.column}>
                <Panel title={title}>
                  <StartText text={body} />
                </Panel>
              </View>
            </View>
          ))}
        </ScrollView>
      </ScrollView>
      <View role="tablist" aria-label="Welcome pages" style={styles.dots}>
        {PAGES.map(({ title }, index) => (
          <Pressable
            key={title}
            role="tab"
            aria-label={title}
            aria-selected={index === page}
            onPress={() => pager.current?.scrollTo({ x: index * width })}
            style={styles.dotTarget}
          >
            <View style={[styles.dot, { backgroundColor: index === page ? colors.primary : colors.track }]} />
          </Pressable>
        ))}
      </View>
      <View style={styles.column}>
        <ActionButton label={opening ? "Opening sign-in…" : "Get started"} disabled={opening} onPress={getStarted} />
      </View>
    </SafeAreaView>
  );
}

/**
 * Rounds to the nearest page: at width 390 an offset of 600 gives 1.54, so index 2. Overscroll is
 * clamped to the first or last index, and 0 / 0 gives NaN, which falls back to 0.
 */
function pageAt(offset: number, width: number): number {
  return Math.min(Math.max(Math.round(offset / width) || 0, 0), PAGES.length - 1);
}

/**
 * The room takes the height of its pages but may shrink, and then it scrolls. The dots are drawn 8
 * wide inside targets of 44, so that a finger can hit them.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, justifyContent: "center", paddingVertical: spacingTokens.xl, gap: spacingTokens.lg },
  title: { textAlign: "center", paddingHorizontal: spacingTokens.lg },
  room: { flexGrow: 0, flexShrink: 1 },
  dots: { flexDirection: "row", justifyContent: "center" },
  dotTarget: { width: 44, height: 44, alignItems: "center", justifyContent: "center" },
  dot: { width: 8, height: 8, borderRadius: 4 },
  column: { width: "100%", maxWidth: 520, alignSelf: "center", paddingHorizontal: spacingTokens.lg },
});
