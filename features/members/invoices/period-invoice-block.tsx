/*
 * Shows one period with its newest invoice, or with the button for a first one. The invoices are
 * filtered out of the shared register, and the first of them decides the branch: title,
 * replacement and history if there is one, otherwise a loading place or `FirstInvoice`. The
 * exception reason stands above both branches, since an ended period needs it for a first invoice
 * and for a replacement alike.
 */
import { StyleSheet, View } from "react-native";
import type { LocalPeriod } from "@/data/local/readers";
import { ActionButton } from "@/ui/blocks/action-button";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { formatDay } from "@/ui/text/display-dates";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";
import { EndedPeriodReason } from "./ended-period-reason";
import { InvoiceHistory } from "./invoice-history";
import { InvoiceTitle } from "./invoice-title";
import { invoiceStatusLabel, invoicesOfPeriod, isReplaceable } from "./period-invoices";
import { ReplacementSheet } from "./replacement-sheet";
import type { PeriodInvoicing } from "./use-period-invoicing";

type PeriodInvoiceBlockProps = { period: LocalPeriod; isArchived: boolean; invoicing: PeriodInvoicing };

/** One period with its invoice, or with the way to one. */
export function PeriodInvoiceBlock({ period, isArchived, invoicing, isFirst }: PeriodInvoiceBlockProps & { isFirst: boolean }) {
  const colors = useThemeColors();
  // A register without a list gives an empty array here, so `newest` is undefined and the
  // register's status decides what is shown.
  const invoices = invoicesOfPeriod(invoicing.register.invoices, period.id);
  // Relies on the register being sorted newest first. Only this invoice can be offered for
  // replacement; older ones appear in the history alone.
  const [newest] = invoices;
  // An invoice already at hand is shown even while the register is loading. Without one, every
  // period keeps its place, but only the first shows the loading block.
  return (
    <View style={[styles.block, { borderColor: colors.line }]}>
      <ThemedText kind="label" strong>{`Invoice · ${period.planKind} · ends ${formatDay(period.lastValidDate)}`}</ThemedText>
      {period.status === "ended" ? <EndedPeriodReason period={period} invoicing={invoicing} /> : null}
      {newest ? (
        <>
          <InvoiceTitle invoice={newest} text={`${newest.invoiceReference} · ${invoiceStatusLabel(newest)}`} />
          {isReplaceable(newest) && !isArchived ? <ReplacementSheet period={period} invoice={newest} invoicing={invoicing} /> : null}
          <InvoiceHistory invoices={invoices} />
        </>
      ) : invoicing.register.status === "loading" ? (
        <View style={styles.place}>{isFirst ? <LoadingBlock what="invoice status" /> : null}</View>
      ) : (
        <FirstInvoice period={period} isArchived={isArchived} invoicing={invoicing} />
      )}
    </View>
  );
}

function FirstInvoice({ period, isArchived, invoicing }: PeriodInvoiceBlockProps) {
  const { register, issuingPeriodId, isDisabled, issue } = invoicing;
  // A failed status is no hindrance here: the button stays, and `isDisabled` decides whether it
  // can be pressed.
  const hindrance = register.status === "access-denied" ? "Invoice access is unavailable" : isArchived ? "Unavailable for archived members" : null;
  if (hindrance) {
    return <Note text={hindrance} />;
  }
  // Only the period being issued changes its wording, though `isDisabled` applies to the buttons
  // of all periods.
  const label = issuingPeriodId === period.id ? "Issuing…" : "Issue invoice";
  return <ActionButton label={label} variant="quiet" disabled={isDisabled} onPress={() => issue(period)} />;
}

const styles = StyleSheet.create({
  // As high as an invoice with the way to its history.
  place: { minHeight: 60 },
  block: { borderTopWidth: 1, paddingTop: spacingTokens.md, gap: spacingTokens.sm },
});
