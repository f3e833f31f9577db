/*
 * Draws the entry form of a supplier payout from the state and actions it is given, and keeps no
 * state itself. A field reports just the part it changes, the owner of the draft merges that in,
 * and the form is drawn again from the result.
 */
import { AttemptForm } from "@/features/finance/kit/attempt/attempt-form";
import { SendButton } from "@/features/finance/kit/attempt/send-button";
import { BranchField } from "@/features/finance/kit/fields/branch-field";
import { FinanceField } from "@/features/finance/kit/fields/finance-field";
import { SupplierChoice } from "@/features/finance/suppliers/supplier-choice";
import { VerifiedMoneyFields } from "@/features/finance/suppliers/verified-money-fields";
import { Choices } from "@/ui/forms/choices";
import { Note } from "@/ui/text/note";
import type { PayoutEntry } from "./use-payout";

export function PayoutForm({ entry }: { entry: PayoutEntry }) {
  // `bills` holds ready-made choices for the draft's supplier, so the field for a linked bill goes
  // away when that supplier has none. The choices use an empty value for "no bill" where the draft
  // uses null: null is shown as the empty option, and picking that option stores null again, which
  // makes the payout an advance.
  const { draft, change, suppliers, bills, branches, drawer, sum, frame, record } = entry;
  return (
    <AttemptForm action="Record payout" {...frame} button={<SendButton label="Record verified payout" sum={sum} onPress={record} />}>
      <Note text="Only a verified payout becomes spending." />
      <SupplierChoice suppliers={suppliers} selectedId={draft.supplierId} onSelect={(supplierId) => change({ supplierId })} />
      <BranchField branches={branches} selectedId={draft.branchId} onSelect={(branchId) => change({ branchId })} />
      {bills.length > 0 ? (
        <Choices
          ground="panel"
          name="Linked bill"
          sideways
          options={[{ value: "", label: "No linked bill" }, ...bills]}
          selected={draft.billId ?? ""}
          onSelect={(billId) => change({ billId: billId || null })}
        />
      ) : null}
      <VerifiedMoneyFields draft={draft} change={change} drawer={drawer}>
        <FinanceField label="Verified payout amount (₹)" keyboard="decimal-pad" value={draft.amount} onChangeText={(amount) => change({ amount })} />
      </VerifiedMoneyFields>
    </AttemptForm>
  );
}
