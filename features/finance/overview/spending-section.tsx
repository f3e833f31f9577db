/*
 * Draws the spending part of the finance screen: money out by source, spending by category, and
 * money in against money out. The section reads the plan and the summary through one hook, deals
 * with waiting, failure and missing rights, then hands the same figures to all three panels. Each
 * panel gets its numbers and notes from the helper modules, filters the nulls out of its notes,
 * and picks chart series by the reader's rights. Amounts stay in minor units until they are
 * formatted for display.
 */
import { StyleSheet, View } from "react-native";
import type { FinanceSectionContext } from "@/features/finance/finance-section-context";
import { CategoryRows } from "@/features/finance/kit/figures/category-rows";
import { ErrorBlock } from "@/ui/blocks/error-block";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { Panel } from "@/ui/blocks/panel";
import { Share, WrapRow } from "@/ui/blocks/wrap-row";
import { formatMinorCurrency } from "@/ui/text/money-format";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";
import { spendingAccessDenied, spendingHiddenNote, spendingNetKeptVisible } from "./spending-access";
import {
  formatSpendingMoney,
  hasOtherCurrencySpending,
  spendingCashReturnNote,
  spendingCategories,
  spendingNegativeCategoryNote,
  spendingSupplierRefundNote,
  spendingTotals,
} from "./spending-figures";
import { SpendingStackedBars } from "./spending-stacked-bars";
import { type SpendingSummary, type SpendingYearPlan, spendingFlowBars, spendingFlowSeries, spendingSourceBars, spendingSourceSeries } from "./spending-year";
import { useSpending } from "./use-spending";

type SpendingSectionProps = {
  context: FinanceSectionContext;
  /** "UTC" and "INR" where the gym's profile cannot be read. */
  timezone: string;
  currency: string;
};

/** Where the money of twelve months went, and what came in against it. */
export function SpendingSection({ context: { businessId }, timezone, currency }: SpendingSectionProps) {
  const { plan, summary } = useSpending(businessId, timezone);
  // Every case returns, so summary.data is read below only once none of these statuses applies. A
  // further status without data needs its own case here.
  switch (summary.status) {
    // These two draw nothing, not even a retry, unlike the offline and server cases.
    case "no-access":
    case "session-expired":
      return null;
    case "loading":
      return <LoadingBlock what="spending" />;
    case "offline":
      return <ErrorBlock message="Needs internet to read spending." onRetry={summary.reload} />;
    case "server":
      return <ErrorBlock message="Spending could not be loaded." onRetry={summary.reload} />;
  }
  // True only when all four rights are missing. With a single right the panels are drawn, and
  // their info names what is hidden.
  if (spendingAccessDenied(summary.data.access)) {
    return (
      <Panel title="Spending">
        <Note text="Your finance access does not include finance reports." />
      </Panel>
    );
  }
  // One object feeds all three panels, so they cannot disagree about the plan, the answer or the
  // currency.
  const figures = { plan, summary: summary.data, currency };
  return (
    <View style={styles.column}>
      <MoneyOutPanel {...figures} timezone={timezone} />
      <CategoryPanel {...figures} />
      <FlowPanel {...figures} />
    </View>
  );
}

/**
 * The chart bars follow the plan's months, while totals and notes are computed from the summary's
 * own months.
 */
type Figures = { plan: SpendingYearPlan; summary: SpendingSummary; currency: string };

function MoneyOutPanel({ plan, summary, currency, timezone }: Figures & { timezone: string }) {
  const colors = useThemeColors();
  const { access } = summary;
  // The keys are those of spendingSourceSeries, not the names of the rights: "supplier" depends on
  // access.suppliers and "reimbursement" on access.claims. The series filter and the colour lookup
  // below both index by them, so a new source needs an entry in both objects.
  const visible = { cash: access.cash, supplier: access.suppliers, reimbursement: access.claims };
  const color = { cash: colors.warning, supplier: colors.accent, reimbursement: colors.lineStrong };
  // Some entries are null when they have nothing to say; isNote removes them before the panel
  // receives the list.
  const info = [
    `Money out over the last 12 months, ${timezone} dates, for the branches you may read.`,
    "Money out is by recorded or actual money date. A month that returned more cash than it spent charts as zero cash for that month.",
    otherCurrencyNote("Spending", summary, currency),
    spendingSupplierRefundNote(summary, currency),
    spendingHiddenNote(access),
  ];
  // The heading keeps the sign of the total while the bars stop at zero. Months of -55,000 and
  // 23,000 make a heading of -32,000 above a chart that still shows the positive parts. Hidden
  // series are filtered out before the chart sees them, so they appear in neither the legend nor
  // the split.
  return (
    <Panel title="Money out by source" info={info.filter(isNote)}>
      <ThemedText kind="heading">{formatSpendingMoney(spendingTotals(summary, currency).outMinor, currency)}</ThemedText>
      <Note text={`Total spent · ${currency}`} />
      <SpendingStackedBars
        title="Per month"
        caption="Cash expenses net of returns; payouts net of credits."
        data={spendingSourceBars(plan, summary, currency)}
        series={spendingSourceSeries.filter(({ key }) => visible[key]).map((series) => ({ ...series, color: color[series.key] }))}
        formatValue={(minor) => formatMinorCurrency(minor, currency)}
        emptyText="No money spent in the last 12 months."
      />
    </Panel>
  );
}

function CategoryPanel({ summary, currency }: Figures) {
  // The cash and negative category notes account for amounts that the list below leaves out,
  // because spendingCategories keeps rows above zero only.
  const info = [
    "Split by the supplier bill or claim category each payout, return or reimbursement was recorded with.",
    "Cash expenses carry no category and are shown as “Cash expenses”.",
    otherCurrencyNote("Spending", summary, currency),
    spendingCashReturnNote(summary, currency),
    spendingNegativeCategoryNote(summary, currency),
    spendingHiddenNote(summary.access),
  ];
  return (
    <Panel title="Spending by category" info={info.filter(isNote)}>
      <CategoryRows categories={spendingCategories(summary, currency)} currency={currency} emptyText="No spending in this period." />
    </Panel>
  );
}

function FlowPanel({ plan, summary, currency }: Figures) {
  const colors = useThemeColors();
  const { access } = summary;
  // One of the three spending rights is enough to show the "out" bars. The hidden note then names
  // the sources the reader has no right to.
  const visible = { in: access.payments, out: access.cash || access.suppliers || access.claims };
  const color = { in: colors.success, out: colors.warning };
  const { inMinor, outMinor, netMinor } = spendingTotals(summary, currency);
  // Formatted once, so the cells and the closing sentence print identical text. Neither gets the
  // written plus sign; of the three amounts only the net does.
  const [moneyIn, moneyOut] = [formatMinorCurrency(inMinor, currency), formatMinorCurrency(outMinor, currency)];
  const info = [
    "Money in is confirmed collections by actual money date.",
    "Money out is cash expenses net of returns and corrections, plus verified supplier payouts and reimbursements at their actual money date, less supplier credit returns.",
    otherCurrencyNote("Money", summary, currency),
    spendingHiddenNote(access),
  ];
  // The closing sentence needs all four rights, a stricter test than the one for the bars: with
  // claims missing the bars remain, but no net is stated.
  return (
    <Panel title="Money in vs money out" info={info.filter(isNote)}>
      <WrapRow gap={spacingTokens.md}>
        <Cell label="Money in" value={moneyIn} />
        <Cell label="Money out" value={moneyOut} />
      </WrapRow>
      <SpendingStackedBars
        title="Per month"
        caption="Gross money moved per month; net kept is stated, not stacked."
        data={spendingFlowBars(plan, summary, currency)}
        series={spendingFlowSeries.filter(({ key }) => visible[key]).map((series) => ({ ...series, color: color[series.key] }))}
        formatValue={(minor) => formatMinorCurrency(minor, currency)}
        emptyText="No money in or out in the last 12 months."
      />
      {spendingNetKeptVisible(access) ? (
        <ThemedText kind="label">
          {`Over these 12 months the gym collected ${moneyIn} and spent ${moneyOut}, keeping ${formatSpendingMoney(netMinor, currency)}.`}
        </ThemedText>
      ) : null}
    </Panel>
  );
}

function Cell({ label, value }: { label: string; value: string }) {
  return (
    <Share>
      <Note kind="caption" text={label} />
      <ThemedText kind="row" strong>
        {value}
      </ThemedText>
    </Share>
  );
}

/**
 * The word passed as what opens the sentence, so callers give it a capital. Foreign months or
 * categories holding only zeros produce no note.
 */
function otherCurrencyNote(what: string, summary: SpendingSummary, currency: string): string | null {
  return hasOtherCurrencySpending(summary, currency) ? `${what} in other currencies is not charted; ${currency} only.` : null;
}

/**
 * A plain null check, which TypeScript can infer as a type guard, so the filtered list may be
 * typed as strings. An empty string would pass.
 */
const isNote = (note: string | null) => note !== null;

/**
 * The gap separates the three panels; they carry no margins of their own here.
 */
const styles = StyleSheet.create({
  column: { gap: spacingTokens.md },
});
