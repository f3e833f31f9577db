/*
 * Shows how the gym's memberships developed over the months, with chips to choose the metric. One
 * read brings the counts for all the metrics, and the growth rules make the chosen series from it,
 * so a change of chip needs no new request. OnlineGate stands between the read and the drawing,
 * and an answer without months gets a note in place of the chart.
 */
import { useState } from "react";
import { StyleSheet, View } from "react-native";
import { gymApi } from "@/api/gym-api";
import { Panel } from "@/ui/blocks/panel";
import { StatusChip } from "@/ui/blocks/status-chip";
import { Share, WrapRow } from "@/ui/blocks/wrap-row";
import { TrendChart } from "@/ui/charts/trend-chart";
import { ChipScroller } from "@/ui/forms/chip-rows";
import { OptionChip } from "@/ui/forms/option-chip";
import { OnlineGate } from "@/ui/loading/online-gate";
import { useOnlineQuery } from "@/ui/loading/online-query";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { spacingTokens } from "@/ui/theme/tokens";
import { averageCaption, type GrowthSeries, growthMetrics, growthSeries, latestChange, MEMBER_TRENDS_MONTHS } from "./growth-rules";

/** Twelve months of the gym's memberships, one metric at a time. */
export function MemberGrowth({ businessId }: { businessId: string }) {
  const trends = useMemberTrends(businessId);
  // Kept outside the gate's content, so the choice does not depend on whether the chart is being
  // shown. It starts with the id of the first metric and holds plain text; growthSeries falls back
  // to that same metric for an id it does not know.
  const [chosenId, setChosenId] = useState("covered");
  return (
    <Panel title="Member growth" info={INFO}>
      <View style={styles.place}>
        <OnlineGate isFigures state={trends} what="member growth" section="Overview">
          {({ months }) => (
            <>
              <ChipScroller label="Member growth">
                {growthMetrics(months).map(({ id, label }) => (
                  <OptionChip key={id} label={label} selected={id === chosenId} onPress={() => setChosenId(id)} />
                ))}
              </ChipScroller>
              {months.length > 0 ? <Growth series={growthSeries(months, chosenId)} /> : <Note kind="caption" text="No member activity in these months." />}
            </>
          )}
        </OnlineGate>
      </View>
    </Panel>
  );
}

const INFO = [
  "On a current plan: members with a recorded period covering the month's last day.",
  "New members joined inside the month; a lapse is a period that ended with no period continuing it.",
  "New members and lapses are month to date for the current month. Months follow the gym's timezone.",
];

/**
 * Expects at least one month, which the caller checks: without any, the label under the figure
 * would read "undefined". The large figure, the label and the chip all speak of the last month in
 * the list, while the caption below the chart averages up to six.
 */
function Growth({ series }: { series: GrowthSeries }) {
  const { id, title, values, labels } = series;
  // Null when there is a single month, and the chip is then left out instead of claiming "no
  // change". The colour follows the verdict and not the sign, so fewer lapses show as a success
  // although the text has a minus.
  const change = latestChange(series);
  return (
    <>
      <WrapRow align="center">
        <Share least={160}>
          <ThemedText kind="title">{String(values.at(-1) ?? 0)}</ThemedText>
          <Note text={`${title} · ${labels.at(-1)}`} />
        </Share>
        {change ? <StatusChip label={change.text} tone={change.isGood ? "success" : "warning"} /> : null}
      </WrapRow>
      <TrendChart title={title} values={values} labels={labels} height={150} emphasis={2.5} showHeader={false} />
      <ThemedText kind="label" strong>
        {averageCaption(values)}
      </ThemedText>
      <Note kind="caption" text={id === "covered" ? "Counted on the last day of each month." : "The current month is counted to date."} />
    </>
  );
}

/**
 * The height is a minimum, so larger text can still make the panel grow.
 */
const styles = StyleSheet.create({
  // As high as the chart with its words, which then move nothing when they arrive.
  place: { minHeight: 324, gap: spacingTokens.sm },
});

/**
 * The gym is the query's dependency because the request is made for it; without it in the list, a
 * change of gym could leave the months of the former one on the screen.
 */
function useMemberTrends(businessId: string) {
  return useOnlineQuery(() => gymApi(businessId).gymSummary.memberTrends({ months: MEMBER_TRENDS_MONTHS }), [businessId]);
}
