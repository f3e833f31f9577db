/*
 * Puts the range panel on top and below it the report's totals, the daily trend and the split by
 * plan. One hook supplies the chosen range and the three queries, and its flags say which of them
 * the range allows. Each query sits in its own panel, so one can fail while the others still show.
 * Both charts go through the same helper, which narrows their rows to a single currency.
 */
import type { FinanceSectionContext } from "@/features/finance/finance-section-context";
import { ChartCard } from "@/features/finance/kit/figures/chart-card";
import { totalByCurrency } from "@/features/finance/kit/figures/total-by-currency";
import { QueryPanel } from "@/features/finance/kit/records/query-panel";
import { DonutChart } from "@/ui/charts/donut-chart";
import { TrendChart } from "@/ui/charts/trend-chart";
import { InOrder } from "@/ui/loading/in-order";
import { formatDayShort } from "@/ui/text/display-dates";
import { formatCompactMinorCurrency } from "@/ui/text/money-format";
import { ReportBody } from "./report-body";
import { ReportRangePanel } from "./report-range-panel";
import { useReports } from "./use-reports";

/** The gym's figures of a range of days, on screen and to take along. */
export function ReportsScreen({ context: { businessId } }: { context: FinanceSectionContext }) {
  const reports = useReports(businessId);
  // The two flags are separate because the daily chart takes a shorter range than the totals: with
  // 200 days chosen, the totals and plans can appear without the trend.
  const { hasTotals, hasDays, summary, daily, plans } = reports;
  return (
    <InOrder>
      <ReportRangePanel reports={reports} />
      {hasTotals ? (
        <QueryPanel query={summary} what="report totals" section="Finance">
          {(report) => (report ? <ReportBody report={report} /> : null)}
        </QueryPanel>
      ) : null}
      {hasDays ? (
        <QueryPanel query={daily} what="daily collections" section="Finance">
          {(answer) => {
            // A missing answer is treated as an empty list, and an empty list draws no chart
            // instead of an empty card.
            const { rows, money } = firstCurrency(answer?.days ?? []);
            return rows.length > 0 ? (
              <ChartCard>
                <TrendChart
                  title="Collected per day"
                  labels={rows.map(({ date }) => formatDayShort(date))}
                  values={rows.map(({ amountMinor }) => amountMinor)}
                  formatValue={money}
                />
              </ChartCard>
            ) : null;
          }}
        </QueryPanel>
      ) : null}
      {hasTotals ? (
        <QueryPanel query={plans} what="plan collections" section="Finance">
          {(answer) => {
            // Money that belongs to no plan arrives with an empty label and is named as an advance
            // in the slices.
            const { rows, money } = firstCurrency(answer?.plans ?? []);
            return rows.length > 0 ? (
              <ChartCard>
                <DonutChart
                  title="Collected by plan"
                  slices={rows.map(({ label, amountMinor }) => ({ label: label || "Advance (no plan)", value: amountMinor }))}
                  formatValue={money}
                />
              </ChartCard>
            ) : null;
          }}
        </QueryPanel>
      ) : null}
    </InOrder>
  );
}

/** A chart covers one currency, that of the first total. */
function firstCurrency<Row extends { currency: string; amountMinor: number }>(all: readonly Row[]) {
  // With no rows the currency is undefined and the filter returns nothing; both callers then skip
  // the chart, so money is not called without a currency.
  const currency = totalByCurrency(all)[0]?.currency;
  return {
    rows: all.filter((row) => row.currency === currency),
    // Charts may ask for values between the data points, such as 1250.5 on an axis, while minor
    // units are whole numbers.
    money: (value: number) => formatCompactMinorCurrency(Math.round(value), currency),
  };
}
