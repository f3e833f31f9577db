/*
 * Shows collected money for a chosen week, month or year beside the equally long time before it.
 * useCollections holds the chosen period, its plan and the reports; Figures turns these into a
 * total, a comparison and a chart. Until a full set of reports is there, it shows an error, a
 * refusal or a loading block instead.
 */
import { StyleSheet, View } from "react-native";
import type { FinanceSectionContext } from "@/features/finance/finance-section-context";
import { ErrorBlock } from "@/ui/blocks/error-block";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { Panel } from "@/ui/blocks/panel";
import { TrendChart } from "@/ui/charts/trend-chart";
import { ChipScroller } from "@/ui/forms/chip-rows";
import { OptionChip } from "@/ui/forms/option-chip";
import { formatCompactMinorCurrency, formatMinorCurrency } from "@/ui/text/money-format";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { spacingTokens } from "@/ui/theme/tokens";
import { type CollectionsPeriodKey, collectionsPeriodKeys } from "./collections-period";
import { collectionsAccessDenied, collectionsTotals, comparePct, hasOtherCurrencyCollections } from "./collections-totals";
import { useCollections } from "./use-collections";

type OverviewCollectionsProps = {
  context: FinanceSectionContext;
  /** "UTC" and "INR" where the gym's profile cannot be read. */
  timezone: string;
  currency: string;
};

/**
 * Taken from the hook, so the props of Figures always match what it returns.
 */
type Collections = ReturnType<typeof useCollections>;

/** What came in lately, against the same time before. */
export function OverviewCollections({ context: { businessId }, timezone, currency }: OverviewCollectionsProps) {
  const collections = useCollections(businessId, timezone);
  const { view, setView, reports } = collections;
  // Hides the period chips as well, since no choice of period would help here.
  if (reports.status === "no-access" || reports.status === "session-expired") return null;
  return (
    <View style={styles.column}>
      <ChipScroller label="Period of the collections">
        {collectionsPeriodKeys.map((key) => (
          <OptionChip key={key} label={LABELS[key]} selected={key === view} onPress={() => setView(key)} />
        ))}
      </ChipScroller>
      <Figures collections={collections} timezone={timezone} currency={currency} />
    </View>
  );
}

type FiguresProps = { collections: Collections; timezone: string; currency: string };

function Figures({ collections: { plan, reports }, timezone, currency }: FiguresProps) {
  // Both failures are checked before the data, so reports that are still held are not shown under
  // an error.
  if (reports.status === "offline") return <ErrorBlock message="Needs internet to read collections." onRetry={reports.reload} />;
  if (reports.status === "server") return <ErrorBlock message="Collections for this period could not be loaded." onRetry={reports.reload} />;
  // No data yet becomes an empty list, which does not count as a refusal and so runs on to the
  // loading block.
  const answers = reports.data ?? [];
  if (collectionsAccessDenied(answers)) {
    return (
      <Panel title="Money collected">
        <Note text="Your finance access does not include collected payments." />
      </Panel>
    );
  }
  // The answers come in the order of the buckets, with the report of the earlier window last. For
  // a week, places 0 to 6 are the days and place 7 is the seven days before.
  const totals = collectionsTotals(plan, answers.slice(0, plan.buckets.length), answers[plan.buckets.length], currency);
  // A single missing report makes the totals null, so no partial sum is ever shown.
  if (!totals) return <LoadingBlock what="collections" />;

  const { points, totalMinor, previousMinor } = totals;
  const percent = comparePct(totalMinor, previousMinor);
  // Only a rise needs a sign added: 13 becomes "+13%", -12 brings its own minus and 0 stays "0%".
  // Null means that nothing was collected before.
  const change = percent === null ? "no earlier collections" : `${percent > 0 ? "+" : ""}${percent}%`;
  // The note on other currencies also appears when only the earlier window has such money, because
  // answers includes that report.
  const info = [
    `Collected payments by actual money date, ${timezone} dates, for the branches you may read.`,
    "Pending reports are not collected money.",
    ...(answers.some((report) => hasOtherCurrencyCollections(report, currency)) ? [`Collections in other currencies are not charted; ${currency} only.`] : []),
  ];
  // A period with a total of 0 gets a sentence instead of a flat chart; the comparison above it
  // stays.
  return (
    <Panel title="Money collected" info={info}>
      <ThemedText kind="title">{formatMinorCurrency(totalMinor, currency)}</ThemedText>
      <Note text={`${plan.compareLabel}: ${formatMinorCurrency(previousMinor, currency)} · ${change}`} />
      {totalMinor === 0 ? (
        <Note text="No collected payments in this period." />
      ) : (
        <TrendChart
          title="Collected per bucket"
          showHeader={false}
          values={points}
          labels={plan.axis}
          formatValue={(value) => formatCompactMinorCurrency(Math.round(value), currency)}
        />
      )}
    </Panel>
  );
}

/**
 * The Record type makes the compiler ask for a label when a period key is added.
 */
const LABELS: Record<CollectionsPeriodKey, string> = { week: "Week", month: "Month", year: "Year" };

const styles = StyleSheet.create({
  column: { gap: spacingTokens.md },
});
