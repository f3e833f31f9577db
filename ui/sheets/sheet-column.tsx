import { type ReactNode, use, useCallback, useRef } from "react";
import { ScrollView, type ScrollViewInstance, StyleSheet, View } from "react-native";
import { SafeAreaInsetsContext } from "react-native-safe-area-context";
import { BarPlaceContext, useBarPlace } from "@/ui/blocks/pinned-bar";
import { useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";

type SheetColumnProps = {
  /** The button that closes the sheet, beside what is pinned. */
  wayOut?: ReactNode;
  children: ReactNode;
};

/** What scrolls in a sheet, above a bar that stays in view. Drawn only while the sheet is open, so that each opening starts at the top. */
export function SheetColumn({ wayOut, children }: SheetColumnProps) {
  const colors = useThemeColors();
  const bottomInset = use(SafeAreaInsetsContext)?.bottom ?? 0;
  const scroller = useRef<ScrollViewInstance>(null);
  const { place, bar, column, viewport } = useBarPlace(useCallback((y) => scroller.current?.scrollTo({ y, animated: false }), []));
  const hasBar = Boolean(bar || wayOut);
  return (
    <>
      <View {...viewport} style={styles.shrinking}>
        <ScrollView ref={scroller} style={styles.shrinking} keyboardShouldPersistTaps="handled">
          <View ref={column} style={[styles.column, { paddingBottom: spacingTokens.lg + (hasBar ? 0 : bottomInset) }]}>
            <BarPlaceContext value={place}>{children}</BarPlaceContext>
          </View>
        </ScrollView>
      </View>
      {hasBar ? (
        <View style={[styles.bar, { borderColor: colors.line, paddingBottom: spacingTokens.md + bottomInset }]}>
          {bar ? <View style={styles.pinned}>{bar}</View> : null}
          {wayOut ? <View style={styles.wayOut}>{wayOut}</View> : null}
        </View>
      ) : null}
    </>
  );
}

const styles = StyleSheet.create({
  shrinking: { flexGrow: 0, flexShrink: 1 },
  column: { width: "100%", maxWidth: 640, alignSelf: "center", paddingHorizontal: spacingTokens.lg, gap: spacingTokens.md },
  // The main action stands at the right, where the thumb is, and above the way out where they need a line each.
  bar: {
    width: "100%",
    maxWidth: 640,
    alignSelf: "center",
    flexDirection: "row-reverse",
    flexWrap: "wrap",
    alignItems: "flex-end",
    gap: spacingTokens.sm,
    borderTopWidth: 1,
    paddingHorizontal: spacingTokens.lg,
    paddingTop: spacingTokens.md,
  },
  pinned: { flexGrow: 99, flexShrink: 1, flexBasis: 200, gap: spacingTokens.sm },
  wayOut: { flexGrow: 1 },
});
