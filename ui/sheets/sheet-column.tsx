import { type ReactNode, use, useCallback, useRef } from "react";
import { ScrollView, type ScrollViewInstance, StyleSheet, View } from "react-native";
import { SafeAreaInsetsContext } from "react-native-safe-area-context";
import { BarPlaceContext, useBarPlace } from "@/ui/blocks/pinned-bar";
import { useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";

/** What scrolls in a sheet, above a bar that stays in view. Drawn only while the sheet is open, so that each opening starts at the top. */
export function SheetColumn({ children }: { children: ReactNode }) {
  const colors = useThemeColors();
  const bottomInset = use(SafeAreaInsetsContext)?.bottom ?? 0;
  const scroller = useRef<ScrollViewInstance>(null);
  const { place, bar, column, viewport } = useBarPlace(useCallback((y) => scroller.current?.scrollTo({ y, animated: false }), []));
  return (
    <>
      <View ref={viewport} style={styles.shrinking}>
        <ScrollView ref={scroller} style={styles.shrinking} keyboardShouldPersistTaps="handled">
          <View ref={column} style={[styles.column, { paddingBottom: spacingTokens.lg + (bar ? 0 : bottomInset) }]}>
            <BarPlaceContext value={place}>{children}</BarPlaceContext>
          </View>
        </ScrollView>
      </View>
      {bar ? <View style={[styles.bar, { borderColor: colors.line, paddingBottom: spacingTokens.md + bottomInset }]}>{bar}</View> : null}
    </>
  );
}

const styles = StyleSheet.create({
  shrinking: { flexGrow: 0, flexShrink: 1 },
  column: { width: "100%", maxWidth: 640, alignSelf: "center", paddingHorizontal: spacingTokens.lg, gap: spacingTokens.md },
  bar: { borderTopWidth: 1, gap: spacingTokens.sm, paddingHorizontal: spacingTokens.lg, paddingTop: spacingTokens.md },
});
