import { createContext, type ReactNode, use, useCallback, useEffect, useLayoutEffect, useMemo, useRef, useState } from "react";
import { type HostInstance, KeyboardAvoidingView, ScrollView, type ScrollViewInstance, StyleSheet, View } from "react-native";
import { SafeAreaView } from "react-native-safe-area-context";
import { ThemedText } from "@/ui/text/themed-text";
import { sharedStyles } from "@/ui/theme/shared-styles";
import { fontFamilies, typographyTokens, useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";
import { BottomBar } from "./bottom-bar";

type Frame = {
  /** Scrolls as far as needed to have all of a view on the screen. */
  reveal: (view: HostInstance | null) => void;
  /** Draws something at the screen's end, below the column. */
  pin: (bar: ReactNode) => void;
};

const FrameContext = createContext<Frame>({ reveal: () => undefined, pin: () => undefined });

type DeskFrameProps = { title: string; intro: string; children: ReactNode };

/** A headed column that scrolls above a bar that always stays in view, also above the keyboard. */
export function DeskFrame({ title, intro, children }: DeskFrameProps) {
  const colors = useThemeColors();
  const scroller = useRef<ScrollViewInstance>(null);
  const column = useRef<HostInstance>(null);
  const viewport = useRef<HostInstance>(null);
  const [bar, setBar] = useState<ReactNode>(null);

  const reveal = useCallback((view: HostInstance | null) => {
    const [item, whole, seen] = [view, column.current, viewport.current].map((part) => part?.getBoundingClientRect());
    if (!item || !whole || !seen || (item.top >= seen.top && item.bottom <= seen.bottom)) return;
    const fromBelow = item.top >= seen.top && item.height <= seen.height;
    const y = fromBelow ? item.bottom - whole.top - seen.height + spacingTokens.lg : item.top - whole.top - spacingTokens.sm;
    scroller.current?.scrollTo({ y, animated: false });
  }, []);
  const frame = useMemo(() => ({ reveal, pin: setBar }), [reveal]);

  return (
    <KeyboardAvoidingView role="main" behavior="padding" style={[styles.screen, { backgroundColor: colors.background }]}>
      <SafeAreaView edges={["top", "bottom"]} style={styles.screen}>
        <View ref={viewport} style={styles.screen}>
          <ScrollView ref={scroller} keyboardShouldPersistTaps="handled">
            <View ref={column} style={styles.column}>
              <ThemedText role="heading" aria-level={1} style={styles.title}>
                {title}
              </ThemedText>
              <ThemedText tone="muted" style={sharedStyles.meta}>
                {intro}
              </ThemedText>
              <FrameContext value={frame}>{children}</FrameContext>
            </View>
          </ScrollView>
        </View>
        {bar ? <BottomBar>{bar}</BottomBar> : null}
      </SafeAreaView>
    </KeyboardAvoidingView>
  );
}

export function useReveal(): Frame["reveal"] {
  return use(FrameContext).reveal;
}

const DOUBLE_TAP_MS = 400;

/**
 * Comes into view as soon as it appears, wherever the column stands. It may take the place of the button that brought it:
 * the second half of a double tap there is not meant for it.
 */
export function Revealed({ children }: { children: ReactNode }) {
  const view = useRef<HostInstance>(null);
  const [takesTaps, setTakesTaps] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setTakesTaps(true), DOUBLE_TAP_MS);
    return () => clearTimeout(timer);
  }, []);
  const reveal = useReveal();
  useEffect(() => {
    // By then the bar below has come or gone, which changes what there is to see.
    const drawn = requestAnimationFrame(() => reveal(view.current));
    return () => cancelAnimationFrame(drawn);
  }, [reveal]);
  return (
    <View ref={view} style={[styles.revealed, { pointerEvents: takesTaps ? "auto" : "none" }]}>
      {children}
    </View>
  );
}

/** Its children stand in the bar at the screen's end for as long as it is drawn. */
export function PinnedBar({ children }: { children: ReactNode }) {
  const { pin } = use(FrameContext);
  useLayoutEffect(() => pin(children), [pin, children]);
  useLayoutEffect(() => () => pin(null), [pin]);
  return null;
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  column: { width: "100%", maxWidth: 640, alignSelf: "center", gap: spacingTokens.md, padding: spacingTokens.lg },
  title: { fontFamily: fontFamilies.bold, fontSize: typographyTokens.sizes.headline },
  revealed: { gap: spacingTokens.md },
});
