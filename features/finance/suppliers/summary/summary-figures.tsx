/*
 * Lays out a supplier summary as a grid of figures, a line with its day and currency, and up to
 * two breakdowns. Amounts arrive already totalled in minor units, and just the percentages are
 * worked out here. The given currency formats the figures and the categories, while the breakdown
 * by currency formats each row in its own.
 */
import { CategoryRows } from "@/features/finance/kit/figures/category-rows";
import { Figure, FigureGrid } from "@/features/finance/kit/figures/figure";
import { PanelRows } from "@/features/finance/kit/records/list-card";
import { RecordRow } from "@/features/finance/kit/records/record-row";
import type { SupplierSummary } from "@/features/finance/suppliers/supplier-records";
import { categoryLabel } from "@/features/finance/suppliers/supplier-tables";
import { sharePct } from "@/features/finance/suppliers/supplier-validators";
import { Panel } from "@/ui/blocks/panel";
import { formatDay } from "@/ui/text/display-dates";
import { formatMinorCurrency } from "@/ui/text/money-format";
import { Note } from "@/ui/text/note";

/** Amounts of other currencies stand only in the panel of currencies. */
export function SummaryFigures({ summary, currency }: { summary: SupplierSummary; currency: string }) {
  // The net spend is taken from the summary and not subtracted here. The share returned is
  // measured against the total spend: with 200000 spent and 50000 returned it is 50000 of 200000,
  // not of the net 150000.
  const { spend, returnsMinor, netSpendMinor, obligations, credit, claims, businessDate } = summary;
  // Fits the amounts in the summary's one currency. The rows by currency must not go through it,
  // or they would be labelled with the wrong currency.
  const money = (minor: number) => formatMinorCurrency(minor, currency);
  // The two breakdowns have different thresholds. One category is enough for its panel, but the
  // currency panel needs at least two rows, as its purpose is to set currencies side by side;
  // their amounts are never added together here.
  return (
    <>
      <FigureGrid>
        <Figure label="Actual spend" value={money(spend.totalMinor)} meta="Verified payouts + reimbursements" tone="info" />
        <Figure label="Net of returns" value={money(netSpendMinor)} meta={`${sharePct(returnsMinor, spend.totalMinor)}% returned`} />
        <Figure label="Verified returns" value={money(returnsMinor)} meta="Reported separately from spend" tone="success" />
        <Figure
          label="Billed outstanding"
          value={money(obligations.billedOutstandingMinor)}
          meta={`${obligations.awaitingBillCount} awaiting bill`}
          tone="warning"
        />
        <Figure
          label="Disputed (paused)"
          value={money(obligations.disputedOpenMinor)}
          meta={`Reminder-eligible ${money(obligations.reminderEligibleMinor)}`}
          tone="danger"
        />
        <Figure
          label="Supplier credit left"
          value={money(credit.remainingMinor)}
          meta={`Applied ${money(credit.appliedMinor)} · written off ${money(credit.writtenOffMinor)}`}
          tone="success"
        />
        <Figure label="Claims outstanding" value={money(claims.outstandingMinor)} meta={`Reimbursed ${money(claims.reimbursedMinor)}`} tone="warning" />
      </FigureGrid>
      <Note text={`${formatDay(businessDate)} · ${currency}`} />
      {spend.byCategory.length > 0 ? (
        <Panel title="Spend by category (period)">
          <CategoryRows
            currency={currency}
            categories={spend.byCategory.map(({ category, amountMinor }) => {
              // Measured against the spend before returns, so a verified return does not shift the
              // categories. A category of 30000 in a spend of 120000 is a quarter. The result is
              // used both as the number and in the text, which keeps the two equal.
              const percent = sharePct(amountMinor, spend.totalMinor);
              // The category is also the row's key, so it should come up once in the list.
              return { key: category, label: categoryLabel(category), amountMinor, percent, detail: `${percent}% of spend` };
            })}
          />
        </Panel>
      ) : null}
      {spend.byCurrency.length > 1 ? (
        <Panel title="Spend by currency (period)">
          <PanelRows>
            {spend.byCurrency.map((row) => (
              <RecordRow key={row.currency} title={row.currency} value={formatMinorCurrency(row.amountMinor, row.currency)} />
            ))}
          </PanelRows>
        </Panel>
      ) : null}
    </>
  );
}
