import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { Share, WrapRow } from "@/ui/blocks/wrap-row";
import { Note } from "@/ui/text/note";
import { type TextTone, ThemedText } from "@/ui/text/themed-text";
import { Icon } from "@/ui/theme/icon";
import { Pressable } from "@/ui/theme/pressable";
import { useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";

type Figure = { label: string; value: string; tone?: TextTone; detail?: string };

type FigureRowProps = Figure & {
  /** Where the row leads. */
  hint?: string;
  /** Without it the row only tells. */
  onPress?: () => void;
};

/** The list of them, last in its panel. */
export function FigureRows({ children }: { children: ReactNode }) {
  return <View style={styles.rows}>{children}</View>;
}

/** A figure in a list of them, read out as a whole. */
export function FigureRow({ hint, onPress, ...figure }: FigureRowProps) {
  const colors = useThemeColors();
  const { label, value, detail } = figure;
  const spoken = `${label}: ${value}${detail ? `. ${detail}` : ""}`;
  const row = [styles.row, { borderColor: colors.line }];
  if (!onPress) {
    return (
      <View accessible role="group" aria-label={spoken} style={row}>
        <Words {...figure} />
        <View style={styles.noArrow} />
      </View>
    );
  }
  return (
    <Pressable role="button" aria-label={spoken} accessibilityHint={hint} onPress={onPress} style={({ pressed }) => [row, pressed && styles.pressed]}>
      <Words {...figure} />
      <Icon name="chevron-forward" size={ARROW} color={colors.muted} />
    </Pressable>
  );
}

/** The place of a row that is still to come: as high as the row of this figure, at any size of text, and empty. */
export function FigurePlace(figure: Figure) {
  return (
    <View aria-hidden style={[styles.row, styles.unseen]}>
      <Words {...figure} />
      <View style={styles.noArrow} />
    </View>
  );
}

function Words({ label, value, tone, detail }: Figure) {
  return (
    <View style={styles.words}>
      <WrapRow gap={spacingTokens.md} rowGap={0}>
        <Share least={120}>
          <ThemedText kind="body" strong>
            {label}
          </ThemedText>
        </Share>
        <ThemedText kind="body" strong tone={tone} style={styles.value}>
          {value}
        </ThemedText>
      </WrapRow>
      {detail ? <Note text={detail} /> : null}
    </View>
  );
}

const ARROW = 18;

const styles = StyleSheet.create({
  // The last row brings its own room.
  rows: { marginBottom: -spacingTokens.sm },
  row: { minHeight: 56, flexDirection: "row", alignItems: "center", gap: spacingTokens.sm, paddingVertical: spacingTokens.sm, borderTopWidth: 1 },
  pressed: { opacity: 0.6 },
  unseen: { opacity: 0 },
  words: { flex: 1, gap: 2 },
  value: { marginLeft: "auto" },
  // The figures of all rows stand below each other.
  noArrow: { width: ARROW },
});
