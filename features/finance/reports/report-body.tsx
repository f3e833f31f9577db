/*
 * Lays out one finished report: totals, export buttons, a row for each figure and a chart by
 * payment method. All of it derives from the report passed in, so nothing is fetched here.
 * Collected rows are totalled by currency, and the first of those totals decides whether figures
 * or a note appear and which currency the chart covers. The export panel hands the same report to
 * the chosen export and keeps only the failure sentence that comes back.
 */
import { useState } from "react";
import { useOneAtATime } from "@/data/saves/use-one-at-a-time";
import { FieldError } from "@/features/finance/kit/fields/field-error";
import { ChartCard } from "@/features/finance/kit/figures/chart-card";
import { Figure, FigureGrid } from "@/features/finance/kit/figures/figure";
import { LinkButton } from "@/features/finance/kit/figures/link-button";
import { totalByCurrency } from "@/features/finance/kit/figures/total-by-currency";
import { moneyMethodLabel } from "@/features/finance/kit/money-words";
import { PanelRows } from "@/features/finance/kit/records/list-card";
import { RecordRow } from "@/features/finance/kit/records/record-row";
import { collectedByMethod } from "@/features/finance/overview/overview-figures";
import { Panel } from "@/ui/blocks/panel";
import { BarChart } from "@/ui/charts/bar-chart";
import { type FinanceReport, financeReportLabels } from "@/ui/documents/finance-report-csv";
import { InlineActions } from "@/ui/forms/inline-action";
import { formatDateTime, formatDay } from "@/ui/text/display-dates";
import { formatCompactMinorCurrency, formatMinorCurrency } from "@/ui/text/money-format";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { printReport, saveReportPdf, shareReportCsv } from "./report-exports";
import { rangeText } from "./report-range-panel";

export function ReportBody({ report }: { report: FinanceReport }) {
  // Only rows of the "collected" metric count towards the totals; the other metrics appear just in
  // the list of figures, since sums with different bases must not be mixed.
  const collected = totalByCurrency(report.rows, ["collected"]);
  // Undefined when nothing was collected. The totals then give way to a note, whose wording
  // depends on whether the reader may see payments at all, and the method chart is left out.
  const [first] = collected;
  // One chart has one value scale, so with totals in INR and USD, in that order, both are shown as
  // figures but only INR is split by method.
  const byMethod = first ? collectedByMethod(report.rows, first.currency) : [];
  return (
    <>
      <Panel title="Totals" info={totalsInfo(report)}>
        <ThemedText kind="label">{rangeText(report.from, report.to)}</ThemedText>
        {first ? (
          <FigureGrid>
            {collected.map(({ currency, amountMinor }) => (
              <Figure key={currency} label="Collected" value={formatMinorCurrency(amountMinor, currency)} tone="success" />
            ))}
          </FigureGrid>
        ) : (
          <Note text={report.access.payments ? "No money in this range." : "Your finance access does not include collected payments."} />
        )}
      </Panel>
      <ExportPanel report={report} />
      <Panel title="Figures in this range">
        {report.rows.length === 0 ? (
          <Note text="No records match this report in the registers you can read." />
        ) : (
          <PanelRows>
            {report.rows.map(({ metric, method, currency, amountMinor, count }) => (
              <RecordRow
                key={`${metric} ${method} ${currency}`}
                title={financeReportLabels[metric] ?? metric}
                meta={`${moneyMethodLabel(method)} · ${count} ${count === 1 ? "record" : "records"}`}
                value={formatMinorCurrency(amountMinor, currency)}
              />
            ))}
          </PanelRows>
        )}
      </Panel>
      {first ? (
        <ChartCard>
          <BarChart
            title="Collected by method"
            labels={byMethod.map(({ label }) => label)}
            values={byMethod.map(({ amountMinor }) => amountMinor)}
            formatValue={(value) => formatCompactMinorCurrency(Math.round(value), first.currency)}
          />
        </ChartCard>
      ) : null}
    </>
  );
}

/**
 * The dates and the time of generation are given in the report's own zone, not the phone's,
 * because that zone decides which day a payment falls on. The sentence about excluded rows is
 * added as soon as one of the three registers is closed to the reader.
 */
function totalsInfo({ from, to, timezone, generatedAt, access }: FinanceReport): string[] {
  return [
    `Figures cover ${formatDay(from)} through ${formatDay(to)}, ${timezone} dates. Generated ${formatDateTime(generatedAt, timezone)}.`,
    "Live records can change after late verification.",
    "Pending reports are never collected money, and figures with different bases must not be added together.",
    "Member refunds and payment reversals are not tracked by these registers.",
    ...(access.invoices && access.payments && access.cash ? [] : ["Some registers are outside your access, so their rows are excluded."]),
  ];
}

const EXPORT_INFO = [
  "Saves the same report the web dashboard prints — the internal-records header, the range summary, the limitation notes and the totals table.",
  "The CSV is shared as a file with the same figures, date bases and limitations.",
  "Sharing sends the report through this phone’s share sheet; nothing else leaves this app.",
] as const;

/**
 * Offers the three exports behind a single guard and shows the sentence of the latest one that
 * failed.
 */
function ExportPanel({ report }: { report: FinanceReport }) {
  const [failure, setFailure] = useState<string | null>(null);
  // A second share would take the first one's file away.
  const { run: once } = useOneAtATime();
  // Each button passes its own export function, and all of them share one signature, so the guard
  // and the failure handling are written once. Saving, printing and sharing exclude each other
  // too, not just a second press of the same button.
  const run = (send: (report: FinanceReport) => Promise<string | null>) =>
    once(async () => {
      // An old failure is cleared before the new attempt starts, so it does not stand there while
      // the print or share dialog is open.
      setFailure(null);
      // The exports answer with null on success, which leaves the message hidden. They are
      // expected to turn their errors into a sentence, as nothing is caught here.
      setFailure(await send(report));
    });
  return (
    <Panel title="Export" info={EXPORT_INFO}>
      <Note text="PDF, printed page, or CSV with every figure and its date basis." />
      <InlineActions>
        <LinkButton label="Save PDF" onPress={() => run(saveReportPdf)} />
        <LinkButton label="Print" onPress={() => run(printReport)} />
        <LinkButton label="Share CSV" onPress={() => run(shareReportCsv)} />
      </InlineActions>
      {failure ? <FieldError message={failure} /> : null}
    </Panel>
  );
}
