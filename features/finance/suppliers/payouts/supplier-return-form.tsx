/*
 * Draws the form for money that a supplier has paid back, with its state held by a hook called
 * inside the form. The user picks a credit by the id of its source payout, and the send button is
 * disabled while no credit has anything left.
 */
import { AttemptForm } from "@/features/finance/kit/attempt/attempt-form";
import { SendButton } from "@/features/finance/kit/attempt/send-button";
import { PaidBackFields } from "@/features/finance/suppliers/verified-money-fields";
import { Choices } from "@/ui/forms/choices";
import { Note } from "@/ui/text/note";
import { type SupplierReturnFacts, useSupplierReturn } from "./use-supplier-return";

/** Money that a supplier has given back. */
export function SupplierReturnForm(facts: SupplierReturnFacts) {
  // `credit` is undefined before a choice, and again once the chosen credit has nothing left; the
  // amount field then gets no currency. The branch is not among the fields because the hook takes
  // it from the source payout.
  const { draft, change, returnable, credit, drawer, sum, frame, verify } = useSupplierReturn(facts);
  return (
    <AttemptForm action="Verify return" {...frame} button={<SendButton label="Verify return" sum={sum} disabled={returnable.length === 0} onPress={verify} />}>
      <Note text="Only an independently verified return closes credit." />
      {returnable.length === 0 ? (
        <Note text="No supplier credit with a remaining balance to return." />
      ) : (
        <Choices
          ground="panel"
          name="Supplier credit"
          options={returnable}
          selected={draft.sourcePayoutId}
          onSelect={(sourcePayoutId) => change({ sourcePayoutId })}
        />
      )}
      <Note text="Receiving branch is the source payout’s own branch." />
      <PaidBackFields draft={draft} change={change} amountLabel="Return amount" currency={credit?.currency} drawer={drawer} />
    </AttemptForm>
  );
}
