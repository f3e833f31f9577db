/*
 * Draws a bordered box from the theme's colours, with no state or action of its own.
 */
import type { ReactNode } from "react";
import { StyleSheet, Text, View } from "react-native";
import { fontFamilies, typographyTokens, useThemeColors } from "@/ui/theme/theme";
import { radiusTokens, spacingTokens } from "@/ui/theme/tokens";

/** A soft box with a short text under a bold label. */
export function Notice({ label, children }: { label: string; children: ReactNode }) {
  const colors = useThemeColors();
  // The children stand inside a `Text`, so plain words and nested `Text` take on its font, size
  // and muted colour. Give it words rather than blocks with a layout of their own, which would be
  // treated as part of the line.
  return (
    <View style={[styles.box, { backgroundColor: colors.soft, borderColor: colors.line }]}>
      <Text style={[styles.label, { color: colors.accent }]}>{label}</Text>
      <Text style={[styles.text, { color: colors.muted }]}>{children}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  box: { borderWidth: 1, borderRadius: radiusTokens.md, padding: spacingTokens.md, gap: spacingTokens.xs },
  label: { fontFamily: fontFamilies.bold, fontSize: typographyTokens.sizes.caption },
  text: { fontFamily: fontFamilies.regular, fontSize: typographyTokens.sizes.label, lineHeight: 18 },
});
