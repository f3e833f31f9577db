/*
 * Lays out small tiles, each with a muted caption above a large figure. `Metrics` is the wrapping
 * row and `Metric` one share of it, so the tile's least width decides how many fit on a line.
 */
import type { ReactNode } from "react";
import { StyleSheet, Text } from "react-native";
import { useWholeWords } from "@/ui/text/text-scale";
import { unbroken } from "@/ui/text/unbroken";
import { fontFamilies, typographyTokens, useThemeColors } from "@/ui/theme/theme";
import { radiusTokens, spacingTokens } from "@/ui/theme/tokens";
import { Share, WrapRow } from "./wrap-row";

/** Tiles, two to a line. */
export function Metrics({ children }: { children: ReactNode }) {
  return <WrapRow>{children}</WrapRow>;
}

export function Metric({ label, value, tone = "text" }: { label: string; value: string; tone?: "text" | "success" | "warning" }) {
  const colors = useThemeColors();
  // Measured from the value itself; the result stands after `styles.value` below, so whatever it
  // sets replaces the headline size there.
  const size = useWholeWords("title", value);
  // Two tiles at 47% take 94% of the line, which leaves 6% for the gap; a third would bring it to
  // 141% and has to wrap.
  return (
    <Share least="47%" style={[styles.tile, { backgroundColor: colors.panel, borderColor: colors.line }]}>
      <Text style={[styles.label, { color: colors.muted }]}>{label}</Text>
      <Text style={[styles.value, size, { color: colors[tone] }]}>{unbroken(value)}</Text>
    </Share>
  );
}

const styles = StyleSheet.create({
  tile: {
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
