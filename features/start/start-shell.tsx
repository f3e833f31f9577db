import { createContext, type ReactNode, use, useCallback, useEffect, useRef } from "react";
import { KeyboardAvoidingView, ScrollView, type ScrollViewInstance, StyleSheet, View } from "react-native";
import { useScreenEnd } from "@/features/frame/bottom-bar";
import { SafePlace } from "@/features/frame/safe-place";
import { BarPlaceContext, LEAST_COLUMN, useBarPlace } from "@/ui/blocks/pinned-bar";
import { ThemedText } from "@/ui/text/themed-text";
import { useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";

type StartShellProps = {
  title: string;
  children: ReactNode;
  /** For a short content that stands in the middle of the screen. */
  centered?: boolean;
};

const ShowEnd = createContext(() => {});

/** The frame of the screens before the gym: one column under a heading. */
export function StartShell({ title, children, centered = false }: StartShellProps) {
  const colors = useThemeColors();
  const scroller = useRef<ScrollViewInstance>(null);
  const { place, column, viewport, ...end } = useBarPlace(useCallback((y) => scroller.current?.scrollTo({ y, animated: false }), []));
  const { bottomBar, paddingBottom } = useScreenEnd(end);
  const showEnd = useCallback(() => scroller.current?.scrollToEnd({ animated: false }), []);
  return (
    <KeyboardAvoidingView behavior="padding" style={[styles.screen, { backgroundColor: colors.background }]}>
      <SafePlace>
        <View {...viewport} style={styles.viewport}>
          <ScrollView ref={scroller} role="main" keyboardShouldPersistTaps="handled" contentContainerStyle={styles.content}>
            <View ref={column} style={[styles.column, { paddingBottom }, centered && styles.centered]}>
              <ThemedText kind="title" role="heading" aria-level={1}>
                {title}
              </ThemedText>
              <BarPlaceContext value={place}>
                <ShowEnd value={showEnd}>{children}</ShowEnd>
              </BarPlaceContext>
            </View>
          </ScrollView>
        </View>
        {bottomBar}
      </SafePlace>
    </KeyboardAvoidingView>
  );
}

/** Scrolls to the end of the column each time something new stands there: with large text it would come up out of sight. */
export function useNewsAtEnd(news: unknown): void {
  const showEnd = use(ShowEnd);
  useEffect(() => {
    if (!news) return;
    const drawn = requestAnimationFrame(showEnd);
    return () => cancelAnimationFrame(drawn);
  }, [news, showEnd]);
}

/** The running text of these screens. */
export function StartText({ text }: { text: string }) {
  return (
    <ThemedText kind="body" tone="muted">
      {text}
    </ThemedText>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  viewport: { flex: 1, minHeight: LEAST_COLUMN },
  content: { flexGrow: 1 },
  column: {
    flexGrow: 1,
    width: "100%",
    // As wide as the bar below.
    maxWidth: 640,
    alignSelf: "center",
    padding: spacingTokens.lg,
    gap: spacingTokens.md,
  },
  centered: { justifyContent: "center" },
});
