/*
 * Lays out a screen as a scrolling column with an optional bar fixed below it. Components inside
 * the column reach the frame through context: they can ask to be scrolled into view, or hand over
 * content to be drawn in the bar. The frame tracks the scroll position and visible height itself,
 * since deciding whether to scroll needs both.
 */
import { createContext, type ReactNode, use, useCallback, useEffect, useLayoutEffect, useMemo, useRef, useState } from "react";
import { type HostInstance, KeyboardAvoidingView, ScrollView, type ScrollViewInstance, StyleSheet, View } from "react-native";
import { SafeAreaView } from "react-native-safe-area-context";
import { useThemeColors } from "@/ui/theme";
import { spacingTokens } from "@/ui/tokens";

type Frame = {
  /** Scrolls as far as needed to have all of a view on the screen. */
  reveal: (view: HostInstance | null) => void;
  /** Draws something at the screen's end, below the column. */
  pin: (bar: ReactNode) => void;
};

/**
 * Outside a frame both calls do nothing, so pinned content is simply not drawn there.
 */
const FrameContext = createContext<Frame>({ reveal: () => undefined, pin: () => undefined });

/** A scrolling column above a bar that always stays in view, also above the keyboard. */
export function ReportFrame({ children }: { children: ReactNode }) {
  const colors = useThemeColors();
  const scroller = useRef<ScrollViewInstance>(null);
  const column = useRef<HostInstance>(null);
  // A ref rather than state, so that scrolling does not redraw the frame.
  const seen = useRef({ from: 0, height: 0 });
  const [bar, setBar] = useState<ReactNode>(null);

  // A view that starts above the visible part, or is taller than it, is aligned at its top; one
  // that ends below is moved up just enough, plus a gap. With 600 visible from 200, a view from
  // 900 to 1000 scrolls to 400 plus the gap. A view already in sight causes no scroll.
  const reveal = useCallback((view: HostInstance | null) => {
    if (!view || !column.current) return;
    view.measureLayout(column.current, (_left, top, _width, height) => {
      const { from, height: room } = seen.current;
      if (top < from || height > room) scroller.current?.scrollTo({ y: top, animated: false });
      else if (top + height > from + room) scroller.current?.scrollTo({ y: top + height - room + spacingTokens.lg, animated: false });
    });
  }, []);
  // Stays the same object when the bar changes, so setting the bar does not redraw every user of
  // the context.
  const frame = useMemo(() => ({ reveal, pin: setBar }), [reveal]);

  return (
    <KeyboardAvoidingView behavior="padding" style={[styles.screen, { backgroundColor: colors.background }]}>
      <SafeAreaView edges={["top", "bottom"]} style={styles.screen}>
        <ScrollView
          ref={scroller}
          role="main"
          keyboardShouldPersistTaps="handled"
          scrollEventThrottle={16}
          onScroll={({ nativeEvent }) => {
            seen.current.from = nativeEvent.contentOffset.y;
          }}
          onLayout={({ nativeEvent }) => {
            seen.current.height = nativeEvent.layout.height;
          }}
        >
          <View ref={column} style={styles.column}>
            <FrameContext value={frame}>{children}</FrameContext>
          </View>
        </ScrollView>
        {bar ? (
          <View style={[styles.bar, { backgroundColor: colors.panel, borderColor: colors.line }]}>
            <View style={styles.barColumn}>{bar}</View>
          </View>
        ) : null}
      </SafeAreaView>
    </KeyboardAvoidingView>
  );
}

export function useReveal(): Frame["reveal"] {
  return use(FrameContext).reveal;
}

/** Comes into view as soon as it appears, wherever the column stands. */
export function Revealed({ children }: { children: ReactNode }) {
  const view = useRef<HostInstance>(null);
  const reveal = useReveal();
  useEffect(() => reveal(view.current), [reveal]);
  return <View ref={view}>{children}</View>;
}

/** Its children stand in the bar at the screen's end for as long as it is drawn. */
export function PinnedBar({ children }: { children: ReactNode }) {
  const { pin } = use(FrameContext);
  useLayoutEffect(() => pin(children), [pin, children]);
  // Clears the bar on unmount only. Done as cleanup of the effect above, it would empty the bar at
  // each change of children.
  useLayoutEffect(() => () => pin(null), [pin]);
  return null;
}

const column = { width: "100%", maxWidth: 640, alignSelf: "center", gap: spacingTokens.md } as const;

const styles = StyleSheet.create({
  screen: { flex: 1 },
  column: { ...column, padding: spacingTokens.lg },
  bar: { borderTopWidth: 1 },
  barColumn: { ...column, gap: spacingTokens.sm, paddingHorizontal: spacingTokens.lg, paddingVertical: spacingTokens.md },
});
