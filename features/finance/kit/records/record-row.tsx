/*
 * Draws one record as a row: a title with an optional second line on the left, an amount and a
 * status chip on the right. The content is built once and then placed either in a plain view or in
 * a button, depending on `onPress`. That one prop also decides on the chevron and on whether long
 * texts may be cut, so the two variants cannot drift apart in what they show.
 */
import { StyleSheet, View } from "react-native";
import { StatusChip } from "@/ui/blocks/status-chip";
import { Share, WrapRow } from "@/ui/blocks/wrap-row";
import { useIsLargeText } from "@/ui/text/text-scale";
import { ThemedText } from "@/ui/text/themed-text";
import { Icon } from "@/ui/theme/icon";
import { Pressable } from "@/ui/theme/pressable";
import { type StatusTone, useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";

export type RecordRowProps = {
  title: string;
  meta?: string | null;
  value?: string | null;
  status?: string | null;
  /**
   * Colours the chip only, so it has no effect without `status`.
   */
  statusTone?: StatusTone;
  /** Makes the whole row a button. */
  onPress?: () => void;
};

/** A first and a last day on one line: with less, the second one would be cut off. */
const ROOM_FOR_DATES = 150;

/** One record of a `ListCard`. */
export function RecordRow({ title, meta, value, status, statusTone = "info", onPress }: RecordRowProps) {
  const colors = useThemeColors();
  const isLargeText = useIsLargeText();
  // Only what opens on a tap may be shortened: the rest of a note can be read nowhere else.
  const lines = onPress && !isLargeText ? 2 : undefined;
  // Null and an empty text both count as absent here. An amount of zero still shows, because
  // `value` arrives as formatted text and not as a number.
  const content = (
    <>
      <WrapRow align="center" gap={spacingTokens.md} rowGap={spacingTokens.xs} style={styles.texts}>
        <Share least={ROOM_FOR_DATES} style={styles.what}>
          <ThemedText kind="row" strong numberOfLines={lines}>
            {title}
          </ThemedText>
          {meta ? (
            <ThemedText kind="caption" tone="muted" numberOfLines={lines}>
              {meta}
            </ThemedText>
          ) : null}
        </Share>
        {value || status ? (
          <View style={styles.figures}>
            {value ? (
              <ThemedText kind="body" strong style={styles.value}>
                {value}
              </ThemedText>
            ) : null}
            {status ? <StatusChip label={status} tone={statusTone} /> : null}
          </View>
        ) : null}
      </WrapRow>
      {onPress ? <Icon name="chevron-forward" size={16} color={colors.muted} /> : null}
    </>
  );
  if (!onPress) return <View style={styles.row}>{content}</View>;
  // The label joins the parts that exist: the title "Branch" with the meta "Main" and nothing else
  // becomes "Branch. Main".
  return (
    <Pressable
      role="button"
      aria-label={[title, meta, value, status].filter(Boolean).join(". ")}
      onPress={onPress}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      {content}
    </Pressable>
  );
}

/**
 * The automatic left margin of `figures` keeps amount and chip at the right edge.
 */
const styles = StyleSheet.create({
  row: {
    flexDirection: "row",
    alignItems: "center",
    gap: spacingTokens.md,
    minHeight: 56,
    paddingHorizontal: spacingTokens.lg,
    paddingVertical: spacingTokens.md,
  },
  pressed: { opacity: 0.75 },
  texts: { flex: 1 },
  what: { gap: 2 },
  figures: { maxWidth: "100%", marginLeft: "auto", alignItems: "flex-end", gap: spacingTokens.xs },
  value: { textAlign: "right" },
});
