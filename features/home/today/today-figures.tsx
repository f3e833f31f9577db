import { StyleSheet, View } from "react-native";
import { Metric } from "@/ui/blocks/metric";
import { spacingTokens } from "@/ui/theme/tokens";
import type { HomeSummary } from "./derive-local-home-summary";

export function TodayFigures({ summary }: { summary: HomeSummary }) {
  return (
    <View style={styles.figures}>
      {figuresOf(summary).map(([label, value]) => (
        <Metric key={label} label={label} value={String(value)} />
      ))}
    </View>
  );
}

function figuresOf({ members, periods, visitsToday }: HomeSummary): [label: string, value: number][] {
  return [
    ["Active members", members.active],
    ["Archived members", members.archived],
    ["Current period", periods.activeWithCurrentPeriod],
    ["No current period", periods.activeWithoutCurrentPeriod],
    ["Expiring within 7 days", periods.expiringSoon],
    ["Visits today", visitsToday.total],
    ["Distinct members today", visitsToday.distinctMembers],
    ["Covered visits today", visitsToday.covered],
  ];
}

const styles = StyleSheet.create({ figures: { flexDirection: "row", flexWrap: "wrap", gap: spacingTokens.sm } });
