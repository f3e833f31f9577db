/*
 * Renders the form for replacing the amount of a balance or voiding it. The hook holds the draft
 * and the sending; this component only maps the draft to fields and the fields back to changes.
 * The chosen action shapes the form, since only a replacement has an amount.
 */
import { AttemptForm } from "@/features/finance/kit/attempt/attempt-form";
import { SendButton } from "@/features/finance/kit/attempt/send-button";
import { FinanceField } from "@/features/finance/kit/fields/finance-field";
import { Choices } from "@/ui/forms/choices";
import { Note } from "@/ui/text/note";
import { CORRECTION_ACTIONS, kindLabel } from "./opening-balance";
import { type BalanceCorrecting, useCorrectBalance } from "./use-correct-balance";

/** A balance is never changed: a correction is added to it. */
export function CorrectForm(props: BalanceCorrecting) {
  const { isOver, draft, change, form, write, correct } = useCorrectBalance(props);
  // This stands after the hook, which has to run on every render, also once the balance is over.
  if (isOver) return <Note text="Voided — corrections stay as history above." />;
  const { currency, branch, party, kind } = props.balance;
  // A void hands no sum to the button, even when an amount is still in the draft.
  const sum = draft.action === "replace" ? { amount: draft.amount, currency, branch: branch.name } : undefined;
  return (
    <AttemptForm
      action="Correction"
      about={`${party.name}, ${kindLabel(kind)}`}
      form={form}
      write={write}
      host={props.host}
      button={<SendButton label="Record correction" sum={sum} onPress={correct} />}
    >
      <Choices ground="panel" name="Kind of correction" options={CORRECTION_ACTIONS} selected={draft.action} onSelect={(action) => change({ action })} />
      {draft.action === "replace" ? (
        <FinanceField label="Corrected amount (₹)" keyboard="decimal-pad" value={draft.amount} onChangeText={(amount) => change({ amount })} />
      ) : null}
      <FinanceField label="Reason (required)" maxLength={500} value={draft.reason} onChangeText={(reason) => change({ reason })} />
    </AttemptForm>
  );
}
