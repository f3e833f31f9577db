/*
 * Feeds the chart blocks with fixed numbers, the ordinary case beside the edge ones: an empty
 * series, a single point, a slice of zero and a total of zero.
 */
import { Panel } from "@/ui/blocks/panel";
import { BarChart } from "@/ui/charts/bar-chart";
import { DonutChart } from "@/ui/charts/donut-chart";
import { TrendChart } from "@/ui/charts/trend-chart";
import { formatHour } from "@/ui/text/display-dates";
import { formatCompactMinorCurrency } from "@/ui/text/money-format";

/**
 * Sixteen hours, paired by index with last week's values, so a value added to one list needs its
 * partner in the other.
 */
const ARRIVALS = [2, 9, 14, 11, 6, 3, 4, 5, 3, 2, 4, 8, 17, 21, 12, 5];
const LAST_WEEK = [3, 8, 12, 13, 5, 4, 2, 6, 2, 3, 5, 9, 14, 18, 15, 4];
/**
 * Built from the arrivals to keep the lengths equal: the first label is hour 6, the last 15 + 6 =
 * 21.
 */
const HOURS = ARRIVALS.map((_, index) => formatHour(index + 6));

export function BarChartSamples() {
  return (
    <>
      <Panel title="Arrivals">
        <BarChart title="Arrivals per hour" values={ARRIVALS} labels={HOURS} compare={{ label: "last week", values: LAST_WEEK }} />
      </Panel>
      <Panel title="A quiet day">
        <BarChart title="Arrivals on a holiday" values={[]} height={60} />
      </Panel>
    </>
  );
}

/**
 * The weekly amounts are in minor units, and each is matched by index with its label.
 */
export function TrendChartSamples() {
  return (
    <Panel title="Money">
      <TrendChart
        title="Collected per week"
        values={[1250000, 1830000, 1610000, 2240000, 1980000, 2675000]}
        labels={["1 Feb", "8 Feb", "15 Feb", "22 Feb", "1 Mar", "8 Mar"]}
        formatValue={(minor) => formatCompactMinorCurrency(minor)}
      />
      <TrendChart title="One measurement" values={[72.5]} labels={["5 Mar"]} height={80} />
      <TrendChart title="Without a header" values={[3, 5, 4, 6]} height={36} showHeader={false} emphasis={3} />
    </Panel>
  );
}

/**
 * The first chart keeps a zero slice beside 120, 85 and 43 of 248; the second sums to 0, where no
 * share can be found by dividing.
 */
export function DonutChartSamples() {
  return (
    <Panel title="Plans">
      <DonutChart
        title="Members by plan"
        slices={[
          { label: "Monthly", value: 120 },
          { label: "Quarterly", value: 85 },
          { label: "Half-yearly", value: 0 },
          { label: "Yearly", value: 43 },
        ]}
      />
      <DonutChart title="Payments by method" slices={[{ label: "Cash", value: 0 }]} />
    </Panel>
  );
}
