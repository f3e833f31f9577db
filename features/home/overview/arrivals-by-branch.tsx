/*
 * Draws the day's arrivals as a list of bars, one for each row that overviewBranchRows makes of
 * the summary. The lengths are relative: the busiest branch fills its track and the others are
 * measured against it, so a long bar means busy beside the others, not full. Nothing is read or
 * kept here; a new summary redraws the panel.
 */
import { StyleSheet, View } from "react-native";
import type { HomeSummary } from "@/features/home/today/derive-local-home-summary";
import { Panel } from "@/ui/blocks/panel";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";
import { type BranchRow, overviewBranchRows } from "./overview-cards";

export function ArrivalsByBranch({ summary }: { summary: HomeSummary }) {
  const { total, covered, noCurrentPeriod } = summary.visitsToday;
  const rows = overviewBranchRows(summary);
  // The extra 0 matters for a gym without branches, where Math.max of nothing would be -Infinity.
  // With rows of 20 and 7 arrivals this is 20, and the bars become 100 and 35 percent. On a day
  // without arrivals it stays 0, and the check before the division then gives 0 percent instead of
  // NaN.
  const largest = Math.max(...rows.map((row) => row.total), 0);
  return (
    <Panel title="Arrivals today by branch" info="Covered means the visit is backed by a current membership; the rest had no current period.">
      {rows.length === 0 ? (
        <Note kind="caption" text="No branches are set up for this gym." />
      ) : (
        <>
          {total === 0 ? <Note kind="caption" text="No arrivals for the business date yet." /> : null}
          {rows.map((row) => (
            <BranchBar key={row.branchId} row={row} percent={largest > 0 ? Math.round((row.total / largest) * 100) : 0} />
          ))}
          <Note kind="caption" text={`${covered} covered by a membership · ${noCurrentPeriod} without`} />
        </>
      )}
    </Panel>
  );
}

/**
 * The bar is hidden from screen readers because the name and the value above it already say the
 * same.
 */
function BranchBar({ row: { name, value }, percent }: { row: BranchRow; percent: number }) {
  const colors = useThemeColors();
  return (
    <View style={styles.row}>
      <View style={styles.line}>
        <ThemedText kind="body" style={styles.name}>
          {name}
        </ThemedText>
        <ThemedText kind="body" strong>
          {value}
        </ThemedText>
      </View>
      <View aria-hidden style={[styles.track, { backgroundColor: colors.track }]}>
        <View style={[styles.fill, { backgroundColor: colors.accent, width: `${percent}%` }]} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { gap: spacingTokens.xs },
  line: { flexDirection: "row", gap: spacingTokens.sm },
  name: { flex: 1 },
  track: { height: 6, borderRadius: 3, overflow: "hidden" },
  fill: { height: 6, borderRadius: 3 },
});
