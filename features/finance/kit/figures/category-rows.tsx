/*
 * Lists amounts by category, each with its label, formatted sum, a bar and a line of detail. A row
 * may bring its own percentage for the bar; otherwise the bar is measured against the largest
 * amount in the same list. With no categories only the muted `emptyText` is shown.
 */
import { StyleSheet, View } from "react-native";
import { Share, WrapRow } from "@/ui/blocks/wrap-row";
import { formatMinorCurrency } from "@/ui/text/money-format";
import { ThemedText } from "@/ui/text/themed-text";
import { useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";

export type CategoryRow = {
  key: string;
  label: string;
  amountMinor: number;
  detail: string;
  /** How full the bar is; else the largest amount fills its own. */
  percent?: number;
};

/**
 * One currency serves the whole list, for the amounts are compared with each other as well as
 * formatted.
 */
type CategoryRowsProps = { categories: readonly CategoryRow[]; currency: string; emptyText?: string };

/** The width of the smallest amount's bar, which could not be seen otherwise. */
const NARROWEST_PERCENT = 4;

export function CategoryRows({ categories, currency, emptyText }: CategoryRowsProps) {
  const colors = useThemeColors();
  if (categories.length === 0) {
    return (
      <ThemedText kind="label" tone="muted">
        {emptyText}
      </ThemedText>
    );
  }
  // Taken after the empty case has returned, since Math.max of nothing is -Infinity. With 20000,
  // 5000 and 100 the bars are 100, 25 and 4 percent wide: the last rounds to 1 and is raised to
  // the minimum.
  const largest = Math.max(...categories.map(({ amountMinor }) => amountMinor));
  return (
    <View style={styles.rows}>
      {categories.map(({ key, label, amountMinor, detail, percent = Math.max(NARROWEST_PERCENT, Math.round((amountMinor / largest) * 100)) }) => (
        <View key={key} style={styles.row}>
          <WrapRow gap={spacingTokens.md} rowGap={0}>
            <Share least={120}>
              <ThemedText kind="label" numberOfLines={2}>
                {label}
              </ThemedText>
            </Share>
            <ThemedText kind="label" strong>
              {formatMinorCurrency(amountMinor, currency)}
            </ThemedText>
          </WrapRow>
          <View style={[styles.track, { backgroundColor: colors.track }]}>
            <View style={[styles.track, { width: `${percent}%`, backgroundColor: colors.accent }]} />
          </View>
          <ThemedText kind="caption" tone="muted">
            {detail}
          </ThemedText>
        </View>
      ))}
    </View>
  );
}

/**
 * `track` styles both the groove and the filled bar inside it, so their height and corners stay
 * alike.
 */
const styles = StyleSheet.create({
  rows: { gap: 14 },
  row: { gap: spacingTokens.xs },
  track: { height: 8, borderRadius: 3 },
});
