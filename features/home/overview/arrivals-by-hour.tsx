/*
 * Charts the day's arrivals by hour with last week's counts beside them. The hook reads both days,
 * OnlineGate stands between that read and the chart, and HourChart gets the answer once the gate
 * hands it over. The branches come from the summary instead: they decide whether there is anything
 * to chart, and they give a name to a branch whose read was refused.
 */
import { StyleSheet, View } from "react-native";
import { hourLabels } from "@/features/attendance/attendance-rules";
import type { HomeSummary } from "@/features/home/today/derive-local-home-summary";
import { Panel } from "@/ui/blocks/panel";
import { BarChart } from "@/ui/charts/bar-chart";
import { OnlineGate } from "@/ui/loading/online-gate";
import { formatHour } from "@/ui/text/display-dates";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { spacingTokens } from "@/ui/theme/tokens";
import { type ArrivalsByHourRead, useArrivalsByHour } from "./use-arrivals-by-hour";

/** Today against the same weekday of the week before. */
export function ArrivalsByHour({ businessId, summary }: { businessId: string; summary: HomeSummary }) {
  // Called before the check for branches, since a hook has to run on every render in the same
  // order. A gym without branches therefore calls it too and merely leaves the answer undrawn.
  const arrivals = useArrivalsByHour(businessId, summary);
  const { timezone, visitsToday } = summary;
  return (
    <Panel title="Checked in today, by arrival hour" info={[COUNTED, `Times follow ${timezone}.`, CAPPED]}>
      {visitsToday.byBranch.length === 0 ? (
        <Note kind="caption" text="No branches are set up for this gym." />
      ) : (
        <View style={styles.place}>
          <OnlineGate isFigures state={arrivals} what="hourly check-ins" section="Attendance">
            {(read) => <HourChart read={read} branches={visitsToday.byBranch} />}
          </OnlineGate>
        </View>
      )}
    </Panel>
  );
}

const COUNTED = "Arrivals are counted per business-local hour from the same day list the visit log uses. Invalidated visits do not count.";
const CAPPED = "At most 200 visits per branch per day are read, so a busy hour may be undercounted.";

type HourChartProps = { read: ArrivalsByHourRead; branches: HomeSummary["visitsToday"]["byBranch"] };

/**
 * The labels are made here, but the counts of both days are passed on as they were read, so their
 * order has to be that of hourLabels. A refused branch does not hold back the chart: the counts of
 * the others are drawn, and the warning below says whose are left out.
 */
function HourChart({ read: { today, lastWeek, refused }, branches }: HourChartProps) {
  return (
    <>
      <BarChart
        title="Arrivals per hour"
        height={150}
        labels={hourLabels().map((hour) => formatHour(Number(hour)))}
        values={today.counts}
        compare={{ label: "last week", values: lastWeek.counts }}
      />
      <Note text={`${today.total} arrivals today · ${lastWeek.total} last week.`} />
      {refused.length > 0 ? (
        <ThemedText kind="label" tone="warning">
          {`${refusedBranches(refused, branches)} could not be read, so the chart counts the branches that answered.`}
        </ThemedText>
      ) : null}
    </>
  );
}

/**
 * A single refused branch is told by its name, several by their number: three ids give "3
 * branches". The name is false when there is not exactly one id, and undefined when the id is not
 * among the summary's branches, which is why the fallback uses || and not ??.
 */
function refusedBranches(refused: readonly string[], branches: HourChartProps["branches"]): string {
  const name = refused.length === 1 && branches.find(({ branchId }) => branchId === refused[0])?.branchName;
  return name || `${refused.length} branches`;
}

const styles = StyleSheet.create({
  // As high as the chart with its line, which then moves nothing when it arrives.
  place: { minHeight: 232, gap: spacingTokens.sm },
});
