import { type ReactNode, useEffect } from "react";
import { StyleSheet, View } from "react-native";
import { useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";
import { notePinnedBarHeight } from "./banner-place";

/** Stands at a screen's end, below what scrolls, and never moves. */
export function BottomBar({ children }: { children: ReactNode }) {
  const colors = useThemeColors();
  useEffect(() => () => notePinnedBarHeight(0), []);
  return (
    <View
      onLayout={({ nativeEvent }) => notePinnedBarHeight(nativeEvent.layout.height)}
      style={[styles.bar, { backgroundColor: colors.panel, borderColor: colors.line }]}
    >
      <View style={styles.column}>{children}</View>
    </View>
  );
}

const styles = StyleSheet.create({
  bar: { borderTopWidth: 1 },
  column: {
    width: "100%",
    maxWidth: 640,
    alignSelf: "center",
    paddingHorizontal: spacingTokens.lg,
    paddingVertical: spacingTokens.md,
  },
});
