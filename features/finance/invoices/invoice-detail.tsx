/*
 * Shows one invoice in a sheet and, where it can be voided, the form that voids it with or without
 * a replacement. `useInvoiceVoid` holds the reason, the replacement choice and the write, and this
 * code lays them out inside an `AttemptForm`. `Facts` only reads the invoice and is drawn whether
 * or not voiding is possible.
 */
import { StyleSheet, View } from "react-native";
import type { FinanceSectionContext } from "@/features/finance/finance-section-context";
import { AttemptForm, type FormHost } from "@/features/finance/kit/attempt/attempt-form";
import { MoneyButton } from "@/features/finance/kit/attempt/send-button";
import { FinanceField } from "@/features/finance/kit/fields/finance-field";
import { statusLabel, statusTone } from "@/features/finance/kit/money-words";
import { FinanceSheet } from "@/features/finance/kit/records/finance-sheet";
import { ListCard } from "@/features/finance/kit/records/list-card";
import { RecordRow } from "@/features/finance/kit/records/record-row";
import { replacementCopy } from "@/features/members/invoices/period-invoices";
import { EmptyState } from "@/ui/blocks/state-panels";
import { Pill } from "@/ui/blocks/status-chip";
import { Share, WrapRow } from "@/ui/blocks/wrap-row";
import { OptionChip } from "@/ui/forms/option-chip";
import { formatMinorCurrency } from "@/ui/text/money-format";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { datesOf, type Invoice } from "./invoice";
import { useInvoiceVoid } from "./use-invoice-void";

type InvoiceDetailProps = { context: FinanceSectionContext; invoice: Invoice; onClose: () => void; host: FormHost };

/**
 * `onClose` concerns the sheet alone; the remaining props go to the hook as they are.
 */
export function InvoiceDetail({ onClose, ...props }: InvoiceDetailProps) {
  const { host } = props;
  const { invoice, reason, setReason, mayReplace, isReplacement, toggleReplacement, action, form, write, submit } = useInvoiceVoid(props);
  const { invoiceReference, status, canVoid, amountMinor, currency, branchName } = invoice;
  // A plain void hands the button the invoice's amount, currency and branch, while a void with a
  // replacement hands it no sum.
  const sum = isReplacement ? undefined : { amount: amountMinor, currency, branch: branchName };
  // There are three outcomes. With `canVoid` the reason field and the button appear, both by the
  // same flag, so neither stands without the other. An active invoice without `canVoid` gets the
  // explanation instead. Any other, such as one already voided, shows its facts alone. The right
  // comes with the invoice and is not worked out here from its amounts or status.
  return (
    <FinanceSheet visible title={invoiceReference} onClose={onClose}>
      <AttemptForm
        action={action}
        form={form}
        write={write}
        host={host}
        button={canVoid ? <MoneyButton label={isReplacement ? "Void and replace (owner)" : "Void invoice"} sum={sum} onPress={submit} /> : null}
      >
        <Facts invoice={invoice} />
        {canVoid ? (
          <>
            <FinanceField label="Void reason (required)" placeholder="Why this invoice is voided" maxLength={1000} value={reason} onChangeText={setReason} />
            {mayReplace ? (
              <View style={styles.chip}>
                <OptionChip role="checkbox" label="Void and reissue a replacement" selected={isReplacement} onPress={toggleReplacement} />
              </View>
            ) : null}
            {isReplacement ? <Note text={replacementCopy} /> : null}
          </>
        ) : status === "active" ? (
          <EmptyState
            title="Void unavailable"
            detail="The server did not authorize voiding this invoice — it may carry financial activity or sit outside your branches."
          />
        ) : null}
      </AttemptForm>
    </FinanceSheet>
  );
}

/**
 * Issued, confirmed and outstanding are three separate fields of the invoice; none is calculated
 * from the others here. For a voided invoice the reason appears only if there is one, but the line
 * about a replacement always does, worded by whether `replacementInvoiceId` is set.
 */
function Facts({ invoice }: { invoice: Invoice }) {
  const { memberName, memberNumber, branchName, planKind, periodStartDate, periodLastValidDate, currency, status, voidReason, replacementInvoiceId } = invoice;
  // Binds the invoice's currency once, so the three amounts cannot be shown in different ones. It
  // takes minor units: in a currency with two decimals, 150000 stands for 1500 whole units.
  const money = (minor: number) => formatMinorCurrency(minor, currency);
  return (
    <>
      <ListCard>
        <RecordRow title={memberName} meta={`${memberNumber} · ${branchName}`} />
        <RecordRow title={planKind} meta={datesOf(periodStartDate, periodLastValidDate)} />
        <RecordRow title="Issued" value={money(invoice.amountMinor)} />
        <RecordRow title="Confirmed" value={money(invoice.confirmedAmountMinor)} />
        <RecordRow title="Outstanding" value={money(invoice.outstandingAmountMinor)} />
      </ListCard>
      <WrapRow align="center">
        <Pill label={statusLabel(status)} tone={statusTone(status)} />
        {status === "voided" && voidReason ? (
          <Share least={160}>
            <ThemedText kind="label" tone="muted">
              {voidReason}
            </ThemedText>
          </Share>
        ) : null}
      </WrapRow>
      {status === "voided" ? (
        <ThemedText kind="label">{replacementInvoiceId ? "A replacement was issued from this void." : "No replacement was issued."}</ThemedText>
      ) : null}
    </>
  );
}

/**
 * Keeps the chip at its own width; a column would otherwise stretch it across the sheet.
 */
const styles = StyleSheet.create({
  chip: { alignItems: "flex-start" },
});
