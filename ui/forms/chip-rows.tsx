import type { ReactNode } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import { spacingTokens } from "@/ui/theme/tokens";

type ChipScrollerProps = {
  children: ReactNode;
  /** Tells a screen reader what the chips choose between. */
  label?: string;
  /** All chips are disabled: the row itself takes the focus, so that keys can still scroll it. */
  disabled?: boolean;
};

/** A row of chips that scrolls sideways. Taps reach the chips while the keyboard is open. */
export function ChipScroller({ children, label, disabled }: ChipScrollerProps) {
  return (
    <ScrollView
      horizontal
      role={label ? "radiogroup" : undefined}
      aria-label={label}
      tabIndex={disabled ? 0 : undefined}
      showsHorizontalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
      style={styles.scroller}
      contentContainerStyle={styles.chips}
    >
      {children}
    </ScrollView>
  );
}

/** A row of filter controls that wraps. */
export function FilterRow({ children }: { children: ReactNode }) {
  return <View style={styles.filters}>{children}</View>;
}

const RING_ROOM = spacingTokens.xs;

/** Of the screens, panels and sheets that it stands in. */
const SIDE_ROOM = spacingTokens.lg;

const styles = StyleSheet.create({
  // The focus ring of a chip stands outside it; the scroller would cut it off without this room.
  scroller: { flexGrow: 0, marginVertical: -RING_ROOM, marginHorizontal: -SIDE_ROOM },
  chips: { gap: spacingTokens.sm, paddingVertical: RING_ROOM, paddingHorizontal: SIDE_ROOM },
  filters: { flexDirection: "row", flexWrap: "wrap", alignItems: "center", gap: spacingTokens.md },
});
