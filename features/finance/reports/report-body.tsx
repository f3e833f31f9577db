import { useState } from "react";
import { StyleSheet, View } from "react-native";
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
import { formatDateTime, formatDay } from "@/ui/text/display-dates";
import { formatCompactMinorCurrency, formatMinorCurrency } from "@/ui/text/money-format";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { spacingTokens } from "@/ui/theme/tokens";
import { printReport, saveReportPdf, shareReportCsv } from "./report-exports";
import { rangeText } from "./report-range-panel";

export function ReportBody({ report }: { report: FinanceReport }) {
  const collected = totalByCurrency(report.rows, ["collected"]);
  const [first] = collected;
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
          <Note text="No money in this range." />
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

function ExportPanel({ report }: { report: FinanceReport }) {
  const [failure, setFailure] = useState<string | null>(null);
  const run = async (send: (report: FinanceReport) => Promise<string | null>) => {
    setFailure(null);
    const problem = await send(report);
    if (problem) setFailure(problem);
  };
  return (
    <Panel title="Export" info={EXPORT_INFO}>
      <Note text="PDF, printed page, or CSV with every figure and its date basis." />
      <View style={styles.actions}>
        <LinkButton label="Save PDF" onPress={() => void run(saveReportPdf)} />
        <LinkButton label="Print" onPress={() => void run(printReport)} />
        <LinkButton label="Share CSV" onPress={() => void run(shareReportCsv)} />
      </View>
      {failure ? <FieldError message={failure} /> : null}
    </Panel>
  );
}

const styles = StyleSheet.create({
  actions: { flexDirection: "row", flexWrap: "wrap", columnGap: spacingTokens.xl },
});
