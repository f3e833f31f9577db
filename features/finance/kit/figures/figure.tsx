import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { Share, WrapRow } from "@/ui/blocks/wrap-row";
import { Note } from "@/ui/text/note";
import { useLongestWord } from "@/ui/text/text-scale";
import { ThemedText } from "@/ui/text/themed-text";
import { Icon } from "@/ui/theme/icon";
import { Pressable } from "@/ui/theme/pressable";
import { type StatusTone, toneColors, useThemeColors } from "@/ui/theme/theme";
import { radiusTokens, spacingTokens } from "@/ui/theme/tokens";

type FigureProps = {
  label: string;
  value: string;
  meta?: string | null;
  /** A dot in its colour stands before the label. */
  tone?: StatusTone;
  onPress?: () => void;
};

/** One figure of a `FigureGrid`, read out as a whole. */
export function Figure({ label, value, meta, tone, onPress }: FigureProps) {
  const colors = useThemeColors();
  const spoken = `${label}: ${value}${meta ? `. ${meta}` : ""}`;
  // A figure takes the whole row before its number breaks.
  const place = { minWidth: useLongestWord("heading", value) + 2 * (spacingTokens.md + 1) };
  const tile = [styles.tile, { backgroundColor: colors.panel, borderColor: colors.line }];
  const content = (
    <>
      <View style={styles.head}>
        {tone ? <View style={[styles.dot, { backgroundColor: toneColors(colors, tone).fg }]} /> : null}
        <ThemedText kind="caption" tone="muted" style={styles.label}>
          {label}
        </ThemedText>
        {onPress ? (
          <View style={styles.arrow}>
            <Icon name="chevron-forward" size={12} color={colors.muted} />
          </View>
        ) : null}
      </View>
      <ThemedText kind="heading">{value}</ThemedText>
      {meta ? <Note kind="caption" text={meta} /> : null}
    </>
  );
  return (
    <Share least="47%" style={place}>
      {onPress ? (
        <Pressable role="button" aria-label={spoken} onPress={onPress} style={({ pressed }) => [tile, pressed && styles.pressed]}>
          {content}
        </Pressable>
      ) : (
        <View accessible role="group" aria-label={spoken} style={tile}>
          {content}
        </View>
      )}
    </Share>
  );
}

/** Two figures share a row; an odd last one has it alone. */
export function FigureGrid({ children }: { children: ReactNode }) {
  return <WrapRow>{children}</WrapRow>;
}

const styles = StyleSheet.create({
  tile: {
    flexGrow: 1,
    minHeight: 44,
    borderWidth: 1,
    borderRadius: radiusTokens.lg,
    padding: spacingTokens.md,
    gap: spacingTokens.xs,
  },
  pressed: { opacity: 0.75 },
  head: { flexDirection: "row", alignItems: "center", gap: spacingTokens.xs },
  dot: { width: 7, height: 7, borderRadius: 4 },
  label: { flex: 1 },
  // The sign is narrower than its place, which the label needs on a narrow screen.
  arrow: { marginRight: -spacingTokens.xs },
});
