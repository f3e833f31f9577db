/*
 * Small presentational pieces for the sign-in screen: a bordered notice, a card and its heading.
 * They hold no state and take their colours from the current theme, so they follow a change of
 * scheme.
 */
import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { cardStyle } from "@/ui/blocks/panel";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { useThemeColors } from "@/ui/theme/theme";
import { radiusTokens, spacingTokens } from "@/ui/theme/tokens";

/** The sign-in screen's own blocks; those of the kit look and read differently. */

export function Notice({ label = "Live staff access", text }: { label?: string; text: string }) {
  const colors = useThemeColors();
  return (
    <View style={[styles.notice, { borderColor: colors.line, borderLeftColor: colors.accent }]}>
      <ThemedText kind="caption" strong tone="accent">
        {label}
      </ThemedText>
      <Note text={text} />
    </View>
  );
}

export function Panel({ children }: { children: ReactNode }) {
  // The local style comes second, so its gap wins over one that the card style may set.
  return <View style={[cardStyle(useThemeColors()), styles.panel]}>{children}</View>;
}

/** The first line of a panel. */
export function PanelTitle({ text }: { text: string }) {
  return <ThemedText kind="heading">{text}</ThemedText>;
}

const styles = StyleSheet.create({
  notice: { borderWidth: 1, borderLeftWidth: 3, borderRadius: radiusTokens.sm, padding: spacingTokens.md, gap: 2 },
  panel: { gap: spacingTokens.md },
});
