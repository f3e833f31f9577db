import type { ReactNode } from "react";
import { StyleSheet, Text, View } from "react-native";
import { useWholeWords } from "@/ui/text/text-scale";
import { fontFamilies, typographyTokens, useThemeColors } from "@/ui/theme/theme";
import { radiusTokens, spacingTokens } from "@/ui/theme/tokens";

/** Tiles, two to a line. */
export function Metrics({ children }: { children: ReactNode }) {
  return <View style={styles.tiles}>{children}</View>;
}

export function Metric({ label, value, tone = "text" }: { label: string; value: string; tone?: "text" | "success" | "warning" }) {
  const colors = useThemeColors();
  const size = useWholeWords("title", value);
  return (
    <View style={[styles.tile, { backgroundColor: colors.panel, borderColor: colors.line }]}>
      <Text style={[styles.label, { color: colors.muted }]}>{label}</Text>
      <Text style={[styles.value, size, { color: colors[tone] }]}>{value}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  tiles: { flexDirection: "row", flexWrap: "wrap", gap: spacingTokens.sm },
  // With large text a tile takes the whole row before a word of its label breaks.
  tile: {
    flexBasis: "47%",
    minWidth: "auto",
    maxWidth: "100%",
    flexGrow: 1,
    // Two figures side by side stand on one line, also when only one label wraps.
    justifyContent: "space-between",
    borderWidth: 1,
    borderRadius: radiusTokens.lg,
    padding: spacingTokens.md,
    gap: spacingTokens.xs,
  },
  label: { fontFamily: fontFamilies.medium, fontSize: typographyTokens.sizes.caption },
  value: { fontFamily: fontFamilies.bold, fontSize: typographyTokens.sizes.headline },
});
