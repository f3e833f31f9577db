import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { cardStyle } from "@/ui/blocks/panel";
import { ThemedText } from "@/ui/text/themed-text";
import { fontFamilies, typographyTokens, useThemeColors } from "@/ui/theme/theme";
import { radiusTokens, spacingTokens } from "@/ui/theme/tokens";

/** The sign-in screen's own blocks; those of the kit look and read differently. */

export function Notice({ label = "Live staff access", text }: { label?: string; text: string }) {
  const colors = useThemeColors();
  return (
    <View style={[styles.notice, { borderColor: colors.line, borderLeftColor: colors.accent }]}>
      <ThemedText tone="accent" style={styles.label}>
        {label}
      </ThemedText>
      <ThemedText tone="muted" style={styles.text}>
        {text}
      </ThemedText>
    </View>
  );
}

export function Panel({ children }: { children: ReactNode }) {
  return <View style={[cardStyle(useThemeColors()), styles.panel]}>{children}</View>;
}

/** The first line of a panel. */
export function PanelTitle({ text }: { text: string }) {
  return <ThemedText style={styles.title}>{text}</ThemedText>;
}

const styles = StyleSheet.create({
  notice: { borderWidth: 1, borderLeftWidth: 3, borderRadius: radiusTokens.sm, padding: spacingTokens.md, gap: 2 },
  label: { fontFamily: fontFamilies.semibold, fontSize: typographyTokens.sizes.caption },
  text: { fontFamily: fontFamilies.regular, fontSize: typographyTokens.sizes.label, lineHeight: 19 },
  panel: { gap: spacingTokens.md },
  title: { fontFamily: fontFamilies.semibold, fontSize: typographyTokens.sizes.section },
});
