/*
 * Draws the input fields for the four actions on a supplier bill: entering its amount, adjusting,
 * disputing and resolving. Each component reads the shared draft from the actions object and
 * reports an edit through change with just the field that was touched. Nothing is parsed or
 * checked here; amounts stay as typed text until the action is prepared. Resolving also reads the
 * bill's history, to offer the disputes that are still open.
 */
import { FinanceField } from "@/features/finance/kit/fields/finance-field";
import { Choices } from "@/ui/forms/choices";
import { formatMinorCurrency } from "@/ui/text/money-format";
import { Note } from "@/ui/text/note";
import type { BillActions } from "./use-bill-actions";

type FieldsProps = { actions: BillActions };

/**
 * This reason is a draft field of its own, optional and capped at 500 characters, unlike the one
 * that the other three forms share. Both limits match those in prepareBilledAmount.
 */
export function BilledAmountFields({ actions: { bill, draft, change } }: FieldsProps) {
  return (
    <>
      <Note text="An unknown amount is never replaced with zero." />
      <FinanceField
        label={`Billed amount (${bill.currency})`}
        keyboard="decimal-pad"
        value={draft.billedAmount}
        onChangeText={(billedAmount) => change({ billedAmount })}
      />
      <FinanceField
        label="Reason (optional, for a corrected amount)"
        maxLength={500}
        value={draft.billedReason}
        onChangeText={(billedReason) => change({ billedReason })}
      />
    </>
  );
}

/**
 * A blank amount is meaningful here: prepareAdjustment turns it into a cancellation, so the field
 * must not be filled with a default.
 */
export function AdjustFields({ actions }: FieldsProps) {
  const { draft, change } = actions;
  return (
    <>
      <FinanceField
        label="Revised amount (₹, blank for cancellation)"
        keyboard="decimal-pad"
        value={draft.revisedAmount}
        onChangeText={(revisedAmount) => change({ revisedAmount })}
      />
      <ReasonField actions={actions} />
      <FinanceField
        label="Agreement reference"
        isReference
        value={draft.agreementReference}
        onChangeText={(agreementReference) => change({ agreementReference })}
      />
    </>
  );
}

export function DisputeFields({ actions }: FieldsProps) {
  const { draft, change } = actions;
  return (
    <>
      <FinanceField
        label="Disputed amount (₹)"
        keyboard="decimal-pad"
        value={draft.disputedAmount}
        onChangeText={(disputedAmount) => change({ disputedAmount })}
      />
      <ReasonField actions={actions} />
    </>
  );
}

/**
 * The values are the draft's outcome literals; "as const" keeps them from widening to string,
 * which change would not accept.
 */
const OUTCOMES = [
  { value: "evidence_unchanged", label: "Evidence unchanged" },
  { value: "supplier_agreement", label: "Supplier agreement" },
] as const;

/**
 * The agreed amount is asked for only with a supplier agreement. Text typed there is not cleared
 * on switching the outcome, but prepareResolution ignores it unless that outcome is selected.
 */
export function ResolveFields({ actions }: FieldsProps) {
  const { bill, draft, change } = actions;
  return (
    <>
      <Note text="Agreement needs the recorded adjustment first." />
      <OpenDisputes actions={actions} />
      <Choices name="Outcome" options={OUTCOMES} selected={draft.outcome} onSelect={(outcome) => change({ outcome })} />
      {draft.outcome === "supplier_agreement" ? (
        <FinanceField
          label={`Agreed amount (${bill.currency})`}
          keyboard="decimal-pad"
          value={draft.agreedAmount}
          onChangeText={(agreedAmount) => change({ agreedAmount })}
        />
      ) : null}
      <ReasonField actions={actions} />
    </>
  );
}

/** Nothing when the history cannot be read: the form then asks for a dispute. */
function OpenDisputes({ actions: { history, draft, change } }: FieldsProps) {
  if (history.status === "loading") return <Note text="Loading the bill's disputes…" />;
  if (history.status !== "ready") return null;
  // A dispute is open as long as it carries no resolution, and just these can be chosen.
  const open = history.data.disputes.filter(({ resolution }) => !resolution);
  if (open.length === 0) return <Note text="No open dispute recorded on this bill." />;
  // The amount and reason in the label tell disputes apart, while the id is what goes into the
  // draft. Nothing is preselected: disputeId stays null until one is pressed.
  return (
    <Choices
      ground="panel"
      name="Open dispute"
      options={open.map(({ id, disputedAmountMinor, currency, reason }) => ({
        value: id,
        label: `${formatMinorCurrency(disputedAmountMinor, currency)} · ${reason}`,
      }))}
      selected={draft.disputeId}
      onSelect={(disputeId) => change({ disputeId })}
    />
  );
}

/**
 * Adjusting, disputing and resolving write to the same draft.reason, so text typed under one of
 * them shows up under the others.
 */
function ReasonField({ actions: { draft, change } }: FieldsProps) {
  return <FinanceField label="Reason" maxLength={1000} value={draft.reason} onChangeText={(reason) => change({ reason })} />;
}
