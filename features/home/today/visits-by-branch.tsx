/*
 * Shows how today's visits divide over the branches, one pressable row with a bar for each. The
 * sum over the rows is taken once and handed to each row, which works out its own share from it.
 * Nothing is kept here: the shown branch comes in from the parent, and a press only reports an id
 * back.
 */
import { StyleSheet, View } from "react-native";
import { Panel } from "@/ui/blocks/panel";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { Pressable } from "@/ui/theme/pressable";
import { useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";
import type { HomeSummary } from "./derive-local-home-summary";

type BranchTotal = HomeSummary["visitsToday"]["byBranch"][number];

type VisitsByBranchProps = {
  byBranch: readonly BranchTotal[];
  shownBranchId: string;
  onSelectBranch: (branchId: string) => void;
};

/** Where today's visits went; a row opens that branch's day. */
export function VisitsByBranch({ byBranch, shownBranchId, onSelectBranch }: VisitsByBranchProps) {
  // Starts from 0, so an empty list reads "0 visits today · 0 branches" where a reduce without a
  // start value would throw.
  const total = byBranch.reduce((sum, branch) => sum + branch.total, 0);
  const visits = total === 1 ? "visit" : "visits";
  const branches = byBranch.length === 1 ? "branch" : "branches";
  return (
    <Panel title="Visits by branch" info="Counts follow the gym's time zone.">
      <Note text={`${total} ${visits} today · ${byBranch.length} ${branches}`} />
      {byBranch.map((branch) => (
        <BranchRow
          key={branch.branchId}
          branch={branch}
          totalOfAll={total}
          selected={branch.branchId === shownBranchId}
          onPress={() => onSelectBranch(branch.branchId)}
        />
      ))}
      <Note kind="caption" text="Tap a branch to show its arrivals below." />
    </Panel>
  );
}

/** A bar too short to see would look like no visits at all. */
const SHORTEST_BAR = 4;

type BranchRowProps = { branch: BranchTotal; totalOfAll: number; selected: boolean; onPress: () => void };

function BranchRow({ branch: { branchName, total }, totalOfAll, selected, onPress }: BranchRowProps) {
  const colors = useThemeColors();
  // A day without visits gives 0 here instead of NaN from 0 / 0. Shares are rounded one by one and
  // need not add up to 100: three branches with one visit each read 33% apiece.
  const share = totalOfAll > 0 ? Math.round((total / totalOfAll) * 100) : 0;
  // The floor applies to the bar alone, not to the figure in the text: 1 visit of 300 reads 0% and
  // still gets a bar 4% wide, while zero visits leave the track bare.
  const width = `${total > 0 ? Math.max(SHORTEST_BAR, share) : 0}%` as const;
  return (
    <Pressable
      role="button"
      aria-label={`${branchName}: ${total} of ${totalOfAll} visits today, ${share}%`}
      accessibilityHint="Shows this branch below"
      // Phones read the first, browsers the second: there a button has no "selected".
      accessibilityState={{ selected }}
      aria-current={selected}
      onPress={onPress}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      <View style={styles.line}>
        <ThemedText kind="body" strong={selected} style={styles.name}>
          {branchName}
        </ThemedText>
        <Note text={`${total} · ${share}%`} />
      </View>
      <View style={[styles.track, { backgroundColor: colors.line }]}>
        <View style={[styles.fill, { backgroundColor: colors.accent, width }]} />
      </View>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  row: { minHeight: 44, justifyContent: "center", gap: spacingTokens.xs },
  pressed: { opacity: 0.6 },
  line: { flexDirection: "row", alignItems: "baseline", gap: spacingTokens.sm },
  name: { flex: 1 },
  track: { height: 6, borderRadius: 3, overflow: "hidden" },
  fill: { height: 6, borderRadius: 3 },
});
