/*
 * Draws the mark of an offline visit in a full and a compact form, with its wording taken from the
 * sync-delay helpers. The outer row keeps the chip as wide as its text instead of letting it
 * stretch across the parent.
 */
import { StyleSheet, View } from "react-native";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { useThemeColors } from "@/ui/theme/theme";
import { radiusTokens, spacingTokens } from "@/ui/theme/tokens";
import { offlineChipLabel, offlineChipShortText, offlineChipTitle, syncDelayLabel } from "./sync-delay";

type OfflineVisitChipProps = { arrivedAt: string; syncedAt?: string | null; compact?: boolean };

/** Marks a visit that a phone recorded without a network. */
export function OfflineVisitChip({ arrivedAt, syncedAt, compact = false }: OfflineVisitChipProps) {
  const colors = useThemeColors();
  // Screen readers get this full sentence in the compact form too, where the visible text is much
  // shorter.
  const title = offlineChipTitle(arrivedAt, syncedAt);
  // Empty when the sync time is missing, which drops the second line. The compact form skips it
  // because its short text already carries the delay.
  const delay = syncDelayLabel(arrivedAt, syncedAt);
  return (
    <View style={styles.place}>
      <View
        accessible
        role="img"
        aria-label={compact ? title : `${offlineChipLabel}. ${title}`}
        style={[styles.chip, { backgroundColor: colors.soft, borderColor: compact ? colors.soft : colors.line }]}
      >
        <ThemedText kind="caption" strong tone="accent">
          {compact ? offlineChipShortText(arrivedAt, syncedAt) : offlineChipLabel}
        </ThemedText>
        {delay && !compact ? <Note kind="caption" text={delay} /> : null}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  place: { flexDirection: "row" },
  chip: { flexShrink: 1, borderWidth: 1, borderRadius: radiusTokens.sm, paddingHorizontal: spacingTokens.sm, paddingVertical: 2 },
});
