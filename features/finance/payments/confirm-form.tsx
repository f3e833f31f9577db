/*
 * Draws the form that settles a payment report, without keeping state of its own. useConfirmation
 * supplies the draft, the lists to choose from and the attempt. Each field shows text out of the
 * draft and hands back a patch with just the part that was edited, so the amounts remain text as
 * long as they are being typed. The payment method decides whether the evidence part is drawn, and
 * a report that may not be confirmed gets an explanation in place of the form.
 */
import { StyleSheet, View } from "react-native";
import { AttemptForm } from "@/features/finance/kit/attempt/attempt-form";
import { SendButton } from "@/features/finance/kit/attempt/send-button";
import { FinanceField } from "@/features/finance/kit/fields/finance-field";
import { QueryPanel } from "@/features/finance/kit/records/query-panel";
import { EmptyState } from "@/ui/blocks/state-panels";
import { WrapRow } from "@/ui/blocks/wrap-row";
import { Choices } from "@/ui/forms/choices";
import { OptionChip } from "@/ui/forms/option-chip";
import { formatMinorCurrency } from "@/ui/text/money-format";
import { Note } from "@/ui/text/note";
import { toggleInvoice } from "./payment-confirmation";
import type { ReportTabProps } from "./report-tab-props";
import { type Confirmation, useConfirmation } from "./use-confirmation";

/** Records that money of a report was verified, and what it settles. */
export function ConfirmForm(props: ReportTabProps) {
  const { report, host } = props;
  // The hook runs before the check below because React needs the same hooks in the same order on
  // each render. An early return above it would break that as soon as canConfirm changed between
  // two renders.
  const confirmation = useConfirmation(props);
  if (!report.canConfirm) {
    return (
      <EmptyState
        title="Confirm unavailable"
        detail="The server did not authorize confirmation for this report. It may already be resolved or outside your branches."
      />
    );
  }
  // The sum on the send button is read from the draft as it is typed, so it follows the verified
  // amount and not the reported portion.
  const { draft, change, form, write, confirm } = confirmation;
  return (
    <AttemptForm
      action={`Confirm ${report.acknowledgementReference}`}
      form={form}
      write={write}
      host={host}
      button={
        <SendButton label="Confirm payment" sum={{ amount: draft.amount, currency: report.currency, branch: report.receivingBranchName }} onPress={confirm} />
      }
    >
      <Allocations confirmation={confirmation} />
      <FinanceField label="Reported portion resolved (₹)" keyboard="decimal-pad" value={draft.portion} onChangeText={(portion) => change({ portion })} />
      <FinanceField label="Verified payment amount (₹)" keyboard="decimal-pad" value={draft.amount} onChangeText={(amount) => change({ amount })} />
      <FinanceField label="Kept as advance (₹)" keyboard="decimal-pad" value={draft.advance} onChangeText={(advance) => change({ advance })} />
      {report.method === "cash" ? (
        <Note text="Cash confirmations carry no endpoint or external evidence — the drawer handover is the record." />
      ) : (
        <Evidence confirmation={confirmation} />
      )}
    </AttemptForm>
  );
}

/**
 * Works with two lists. The chips toggle entries in the draft, while the amount fields below run
 * over the confirmation's own allocations, which also carry a reference for the label. Those
 * fields stand outside the QueryPanel, so drawing them does not depend on what the panel shows for
 * its query.
 */
function Allocations({ confirmation: { invoices, draft, allocations, change } }: { confirmation: Confirmation }) {
  // Replaces the amount of the one matching entry and passes the others on as they are, so the
  // order of choice survives typing. An id that is not in the draft changes nothing.
  const setAmount = (invoiceId: string, amount: string) =>
    change({ allocations: draft.allocations.map((chosen) => (chosen.invoiceId === invoiceId ? { invoiceId, amount } : chosen)) });
  return (
    <>
      <QueryPanel query={invoices} what="eligible invoices" section="Finance">
        {(eligible) =>
          eligible.length === 0 ? (
            <Note text="No outstanding invoices for this member — the payment can only be kept as an advance. If it is for a period without an invoice, issue that first." />
          ) : (
            <WrapRow>
              {eligible.map((invoice) => (
                <View key={invoice.invoiceId} style={styles.invoice}>
                  <OptionChip
                    role="checkbox"
                    label={`${invoice.invoiceReference} · ${formatMinorCurrency(invoice.outstandingAmountMinor, invoice.currency)}`}
                    selected={draft.allocations.some(({ invoiceId }) => invoiceId === invoice.invoiceId)}
                    onPress={() => change({ allocations: toggleInvoice(draft.allocations, invoice) })}
                  />
                </View>
              ))}
            </WrapRow>
          )
        }
      </QueryPanel>
      {allocations.map(({ invoiceId, reference, amount }) => (
        <FinanceField
          key={invoiceId}
          label={`Allocate to ${reference} (₹)`}
          keyboard="decimal-pad"
          value={amount}
          onChangeText={(text) => setAmount(invoiceId, text)}
        />
      ))}
    </>
  );
}

/**
 * Drawn for methods other than cash. The chosen endpoint is stored by its id alone, since its
 * label and kind can be looked up in the list again. If no endpoint is available, a note takes the
 * place of the choices, but both reference fields stay.
 */
function Evidence({ confirmation: { endpoints, draft, change } }: { confirmation: Confirmation }) {
  return (
    <>
      <QueryPanel query={endpoints} what="receiving endpoints" section="Finance">
        {(available) =>
          available.length === 0 ? (
            <Note text="No receiving endpoint is configured for this report — ask the gym owner to configure one before confirming non-cash money." />
          ) : (
            <Choices
              ground="panel"
              name="Receiving endpoint"
              options={available.map(({ id, label }) => ({ value: id, label }))}
              selected={draft.endpointId}
              onSelect={(endpointId) => change({ endpointId })}
            />
          )
        }
      </QueryPanel>
      <FinanceField
        label="Independent evidence reference (bank / merchant / terminal record)"
        placeholder="Statement line, UTR, slip number"
        isReference
        value={draft.evidenceReference}
        onChangeText={(evidenceReference) => change({ evidenceReference })}
      />
      <FinanceField
        label="External reference (provider UTR / transaction id)"
        isReference
        value={draft.externalReference}
        onChangeText={(externalReference) => change({ externalReference })}
      />
    </>
  );
}

const styles = StyleSheet.create({
  // With large text it takes several lines.
  invoice: { maxWidth: "100%" },
});
