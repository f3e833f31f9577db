/*
 * Lays out the finance overview: totals, opening balances, collections and spending. Most figures
 * come from the queries of useFinanceOverview, each drawn by its own QueryPanel, so one that fails
 * does not take the others with it. The collections by period and the spending are separate
 * components that get the context, timezone and currency. Totals may cover several currencies,
 * while the charts here keep to the gym's own.
 */
import { useRouter } from "expo-router";
import type { FinanceSectionContext } from "@/features/finance/finance-section-context";
import { ChartCard } from "@/features/finance/kit/figures/chart-card";
import { Figure, FigureGrid } from "@/features/finance/kit/figures/figure";
import { LinkButton } from "@/features/finance/kit/figures/link-button";
import { canSeeSpending } from "@/features/finance/kit/finance-capabilities";
import { QueryPanel } from "@/features/finance/kit/records/query-panel";
import { OPENING_INFO } from "@/features/finance/opening-balances/opening-balance";
import { ActionButton } from "@/ui/blocks/action-button";
import { Panel } from "@/ui/blocks/panel";
import { BarChart } from "@/ui/charts/bar-chart";
import { DonutChart } from "@/ui/charts/donut-chart";
import { TrendChart } from "@/ui/charts/trend-chart";
import { InOrder, useAwaited } from "@/ui/loading/in-order";
import { formatDayShort } from "@/ui/text/display-dates";
import { formatCompactMinorCurrency, formatMinorCurrency } from "@/ui/text/money-format";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { openingBalanceFigures, openingBalanceRecordCount } from "./opening-balance-figures";
import { OverviewCollections } from "./overview-collections";
import { type OverviewFigures, readOverviewFigures } from "./overview-figures";
import { SpendingSection } from "./spending-section";
import { useFinanceOverview } from "./use-finance-overview";

type FinanceHomeProps = {
  context: FinanceSectionContext;
  /**
   * Called by the "Open" link in the opening balances panel.
   */
  onOpenOpeningBalances: () => void;
  /** Opens another section by its id; an unknown one changes nothing. */
  onOpenSection: (id: string) => void;
};

/** The gym's money of the last 30 days. */
export function FinanceHome({ context, onOpenOpeningBalances, onOpenSection }: FinanceHomeProps) {
  // Needed for recording a payment, which has a route of its own; moves between finance sections
  // go through the callbacks.
  const router = useRouter();
  const { currency, timezone, totals, daily, plans, opening } = useFinanceOverview(context);
  // Formats chart values. Rounding comes first so that a fraction such as 1234.5 is formatted as
  // 1235 whole minor units.
  const compact = (value: number) => formatCompactMinorCurrency(Math.round(value), currency);
  return (
    <InOrder>
      <QueryPanel query={totals} what="finance totals" section="Finance">
        {(report) => {
          // Read once per render and shared by Totals and the chart by method. As OpeningBalances
          // is drawn in here too, it appears only once the totals have an answer, though its data
          // comes from another query.
          const figures = readOverviewFigures(report, currency);
          return (
            <InOrder>
              <Totals figures={figures} onOpenSection={onOpenSection} />
              <ActionButton label="Record payment" onPress={() => router.push("/staff/live/payments/record")} />
              <OpeningBalances opening={opening} onOpen={onOpenOpeningBalances} />
              {figures.byMethod.length > 0 ? (
                <ChartCard>
                  <BarChart
                    title="Collected by method · last 30 days"
                    labels={figures.byMethod.map(({ label }) => label)}
                    values={figures.byMethod.map(({ amountMinor }) => amountMinor)}
                    formatValue={compact}
                  />
                </ChartCard>
              ) : null}
            </InOrder>
          );
        }}
      </QueryPanel>
      <OverviewCollections context={context} timezone={timezone} currency={currency} />
      <QueryPanel query={daily} what="daily collections" section="Finance">
        {({ days }) => {
          // A chart has one scale of values, so days in other currencies are left out. If none
          // remain, there is no card at all, not an empty chart.
          const charted = days.filter((day) => day.currency === currency);
          return charted.length > 0 ? (
            <ChartCard>
              <TrendChart
                title="Money collected per day · last 30 days"
                labels={charted.map(({ date }) => formatDayShort(date))}
                values={charted.map(({ amountMinor }) => amountMinor)}
                formatValue={compact}
              />
            </ChartCard>
          ) : null;
        }}
      </QueryPanel>
      <QueryPanel query={plans} what="plan collections" section="Finance">
        {(answer) => {
          // Same rule as for the days: amounts of different currencies cannot be slices of one
          // whole.
          const charted = answer.plans.filter((plan) => plan.currency === currency);
          // The || also catches an empty label, which ?? would let through as a slice without a
          // name.
          const slices = charted.map(({ label, amountMinor }) => ({ label: label || "Advance (no plan)", value: amountMinor }));
          return slices.length > 0 ? (
            <ChartCard>
              <DonutChart title="Collected by plan · last 30 days" slices={slices} formatValue={compact} />
            </ChartCard>
          ) : null;
        }}
      </QueryPanel>
      {canSeeSpending(context.role, context.grants) ? <SpendingSection context={context} timezone={timezone} currency={currency} /> : null}
    </InOrder>
  );
}

/**
 * A null in collected means that the reader has no access to payments, and the figure is left out;
 * a zero is still shown. Pending and outstanding get one figure per currency, so several may stand
 * side by side, or none. Pressing a figure opens the section that has its details.
 */
function Totals({ figures, onOpenSection }: { figures: OverviewFigures; onOpenSection: (id: string) => void }) {
  return (
    <FigureGrid>
      {figures.collected === null ? null : (
        <Figure
          label="Collected · 30 days"
          value={figures.collected}
          meta="By the date money arrived"
          tone="success"
          onPress={() => onOpenSection("reports")}
        />
      )}
      {figures.pending.map(({ currency, amountMinor }) => (
        <Figure
          key={`pending ${currency}`}
          label="Pending reports"
          value={formatMinorCurrency(amountMinor, currency)}
          meta="Awaiting confirmation"
          tone="warning"
          onPress={() => onOpenSection("payments")}
        />
      ))}
      {figures.outstanding.map(({ currency, amountMinor }) => (
        <Figure
          key={`outstanding ${currency}`}
          label="Outstanding"
          value={formatMinorCurrency(amountMinor, currency)}
          meta="On issued invoices"
          tone="info"
          onPress={() => onOpenSection("invoices")}
        />
      ))}
    </FigureGrid>
  );
}

/**
 * Taken from the hook's return type, so the prop follows when the query's shape changes.
 */
type OpeningBalancesProps = Pick<ReturnType<typeof useFinanceOverview>, "opening"> & { onOpen: () => void };

/** The owner alone has them; nobody misses them while they cannot be read. */
function OpeningBalances({ opening: { status, data }, onOpen }: OpeningBalancesProps) {
  // Has to stay above the early return, because React needs the same hooks in the same order in
  // every render.
  useAwaited(status === "loading");
  // Loading, failure and refusal all end here, so this block shows neither an error nor a retry.
  if (!data) return null;
  const { totals } = data;
  // Counts records, not totals: two totals with counts 2 and 1 give "3 records". Without totals
  // the line of figures is an empty string, and the || below puts "None recorded yet" in its
  // place.
  const records = openingBalanceRecordCount(totals);
  return (
    <Panel title="Opening balances" info={OPENING_INFO} action={<LinkButton label="Open" onPress={onOpen} />}>
      <ThemedText kind="label">{openingBalanceFigures(totals, formatMinorCurrency) || "None recorded yet"}</ThemedText>
      <Note kind="caption" text={`${records} ${records === 1 ? "record" : "records"}`} />
    </Panel>
  );
}
