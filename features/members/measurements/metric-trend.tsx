/*
 * Draws one body metric at a time as a chart, with chips to change it when more than one has data.
 * State keeps only the key that was pressed; the metric shown is worked out from the entries on
 * each render, and chart and chips both follow it.
 */
import { useState } from "react";
import { metricSeries, metricsWithData } from "@/contracts/members/measurement-form";
import type { MeasurementMetricKey } from "@/contracts/members/measurement-limits";
import type { MemberMeasurement } from "@/features/members/record/member-record";
import { TrendChart } from "@/ui/charts/trend-chart";
import { ChipScroller } from "@/ui/forms/chip-rows";
import { OptionChip } from "@/ui/forms/option-chip";
import { formatDayShort } from "@/ui/text/display-dates";

/** One metric over time. The entries come newest first. */
export function MetricTrend({ entries }: { entries: readonly MemberMeasurement[] }) {
  const [selected, setSelected] = useState<MeasurementMetricKey>("weightKg");
  const metrics = metricsWithData(entries);
  // Weight is chosen at first even if nobody recorded one; the first metric with data then stands
  // in, and without any nothing is drawn.
  const shown = metrics.find(({ key }) => key === selected) ?? metrics[0];
  if (!shown) return null;
  // Turned round in place, so that the oldest value reaches the chart first.
  const points = metricSeries(entries, shown.key).reverse();
  return (
    <>
      {metrics.length > 1 ? (
        <ChipScroller label="Metric">
          {metrics.map(({ key, label }) => (
            <OptionChip key={key} label={label} selected={key === shown.key} onPress={() => setSelected(key)} />
          ))}
        </ChipScroller>
      ) : null}
      <TrendChart
        title={`${shown.label} over time`}
        values={points.map(({ value }) => value)}
        labels={points.map(({ date }) => formatDayShort(date))}
        formatValue={(value) => `${value} ${shown.unit}`}
      />
    </>
  );
}
