import { createContext, type ReactNode, type RefObject, use, useCallback, useEffect, useRef, useState } from "react";
import { type HostInstance, ScrollView, type ScrollViewInstance, StyleSheet, View, type ViewStyle } from "react-native";
import { Icon, type IconName } from "@/ui/theme/icon";
import { useThemeColors } from "@/ui/theme/theme";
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
  const { goesBack, goesOn, note } = useHiddenEnds();
  const show = useCallback((chip: RefObject<HostInstance | null> | null) => {
    chosen.current = chip;
    const [item, whole, seen] = [chip?.current, row.current, viewport.current].map((part) => part?.getBoundingClientRect());
    if (!item || !whole || !seen) return;
    const isBefore = item.left < seen.left + RING_ROOM;
    if (isBefore || item.right > seen.right - RING_ROOM) {
      const x = isBefore ? item.left - whole.left - RING_ROOM : item.right - whole.left - seen.width + RING_ROOM;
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
        onLayout={({ nativeEvent }) => note({ seen: nativeEvent.layout.width })}
        onContentSizeChange={(whole) => {
          note({ whole });
          // Labels may grow once their counts are known, and whenever these change. Whoever looks for another chip stays there.
          show(chosen.current);
        }}
        onTouchMove={() => {
          chosen.current = null;
        }}
        scrollEventThrottle={100}
        onScroll={({ nativeEvent }) => note({ from: nativeEvent.contentOffset.x })}
      >
        <View ref={row} style={styles.chips}>
          <ChipRowContext value={show}>{children}</ChipRowContext>
        </View>
      </ScrollView>
      {goesBack ? <MoreSign icon="chevron-back" style={styles.before} /> : null}
      {goesOn ? <MoreSign icon="chevron-forward" style={styles.after} /> : null}
    </View>
  );
}

/** At which ends a row goes on out of sight: where a chip ends at the very edge, nothing else would show it. */
function useHiddenEnds() {
  const place = useRef({ from: 0, seen: 0, whole: 0 });
  const [goesBack, setGoesBack] = useState(false);
  const [goesOn, setGoesOn] = useState(false);
  const note = (change: Partial<typeof place.current>) => {
    const { from, seen, whole } = Object.assign(place.current, change);
    setGoesBack(from > RING_ROOM);
    setGoesOn(seen > 0 && whole - seen - from > RING_ROOM);
  };
  return { goesBack, goesOn, note };
}

function MoreSign({ icon, style }: { icon: IconName; style: ViewStyle }) {
  return (
    <View pointerEvents="none" style={[styles.more, style]}>
      <Icon name={icon} size={14} color={useThemeColors().muted} />
    </View>
  );
}

const RING_ROOM = spacingTokens.xs;

/** The side margin of the screens, panels and sheets that a row stands in. */
const SIDE_ROOM = spacingTokens.lg;

const styles = StyleSheet.create({
  // The focus ring of a chip stands outside it; the scroller would cut it off without this room.
  viewport: { margin: -RING_ROOM },
  chips: { flexDirection: "row", gap: spacingTokens.sm, padding: RING_ROOM },
  more: { position: "absolute", top: 0, bottom: 0, justifyContent: "center" },
  before: { left: RING_ROOM - SIDE_ROOM },
  after: { right: RING_ROOM - SIDE_ROOM },
});
