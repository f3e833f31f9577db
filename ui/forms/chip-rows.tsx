import { createContext, type ReactNode, type RefObject, use, useCallback, useEffect, useRef } from "react";
import { type HostInstance, ScrollView, type ScrollViewInstance, StyleSheet, View } from "react-native";
import { spacingTokens } from "@/ui/theme/tokens";

type ChipScrollerProps = {
  children: ReactNode;
  /** Tells a screen reader what the chips choose between. */
  label?: string;
  /** All chips are disabled: the row itself takes the focus, so that keys can still scroll it. */
  disabled?: boolean;
};

/** Scrolls a row so far that all of the given chip is seen. */
const ChipRowContext = createContext<((chip: RefObject<HostInstance | null>) => void) | null>(null);

/** For a chip: where it stands in a row that scrolls, it comes into view once it is chosen, whoever chose it. */
export function useSeenOnceChosen(isChosen: boolean): RefObject<HostInstance | null> {
  const chip = useRef<HostInstance>(null);
  const show = use(ChipRowContext);
  useEffect(() => {
    if (!isChosen || !show) return;
    const drawn = requestAnimationFrame(() => show(chip));
    return () => cancelAnimationFrame(drawn);
  }, [isChosen, show]);
  return chip;
}

/** A row of chips that scrolls sideways, as far as the chosen one. Taps reach the chips while the keyboard is open. */
export function ChipScroller({ children, label, disabled }: ChipScrollerProps) {
  const scroller = useRef<ScrollViewInstance>(null);
  const viewport = useRef<HostInstance>(null);
  const row = useRef<HostInstance>(null);
  const chosen = useRef<RefObject<HostInstance | null>>(null);
  const show = useCallback((chip: RefObject<HostInstance | null> | null) => {
    chosen.current = chip;
    const [item, whole, seen] = [chip?.current, row.current, viewport.current].map((part) => part?.getBoundingClientRect());
    if (!item || !whole || !seen) return;
    // With the room at the side, which also shows that the row goes on.
    const isBefore = item.left < seen.left + SIDE_ROOM;
    if (isBefore || item.right > seen.right - SIDE_ROOM) {
      const x = isBefore ? item.left - whole.left - SIDE_ROOM : item.right - whole.left - seen.width + SIDE_ROOM;
      scroller.current?.scrollTo({ x, animated: false });
    }
  }, []);
  return (
    <View ref={viewport} style={styles.viewport}>
      <ScrollView
        ref={scroller}
        horizontal
        role={label ? "radiogroup" : undefined}
        aria-label={label}
        tabIndex={disabled ? 0 : undefined}
        showsHorizontalScrollIndicator={false}
        keyboardShouldPersistTaps="handled"
        // Labels may grow once their counts are known, and whenever these change. Whoever looks for another chip stays there.
        onContentSizeChange={() => show(chosen.current)}
        onTouchMove={() => {
          chosen.current = null;
        }}
      >
        <View ref={row} style={styles.chips}>
          <ChipRowContext value={show}>{children}</ChipRowContext>
        </View>
      </ScrollView>
    </View>
  );
}

const RING_ROOM = spacingTokens.xs;

/** The side margin of the screens, panels and sheets that a row stands in. */
const SIDE_ROOM = spacingTokens.lg;

const styles = StyleSheet.create({
  // The focus ring of a chip stands outside it; the scroller would cut it off without this room.
  viewport: { marginVertical: -RING_ROOM, marginHorizontal: -SIDE_ROOM },
  chips: { flexDirection: "row", gap: spacingTokens.sm, paddingVertical: RING_ROOM, paddingHorizontal: SIDE_ROOM },
});
