/*
 * Shows the supplier summary for a range of days, with the range controls on top and the figures
 * beneath. One hook result feeds both halves, so a change in the controls gives the query new
 * inputs and the figures follow. A null summary, which the query yields while either date fails
 * the date pattern, puts a prompt in place of the figures.
 */
import { QueryPanel } from "@/features/finance/kit/records/query-panel";
import type { SupplierSection } from "@/features/finance/suppliers/use-suppliers-section";
import { Panel } from "@/ui/blocks/panel";
import { ThemedText } from "@/ui/text/themed-text";
import { SummaryFigures } from "./summary-figures";
import { SummaryRange } from "./summary-range";
import { useSupplierSummary } from "./use-supplier-summary";

/** What went to suppliers and staff in a range of days, and what is owed now. */
export function SupplierSummaryTab({ section }: { section: SupplierSection }) {
  const entry = useSupplierSummary(section);
  // The figures take the currency that the answer was scoped to, then the chosen one, and INR only
  // where both are null.
  return (
    <>
      <SummaryRange entry={entry} />
      <QueryPanel query={entry.summary} what="supplier summary" section="Finance">
        {(summary) =>
          summary ? (
            <SummaryFigures summary={summary} currency={summary.scope.currency ?? entry.currency ?? "INR"} />
          ) : (
            <Panel title="Summary">
              <ThemedText kind="label">Choose a valid from and through date (YYYY-MM-DD).</ThemedText>
            </Panel>
          )
        }
      </QueryPanel>
    </>
  );
}
