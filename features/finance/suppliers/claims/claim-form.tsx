/*
 * Draws the fields of an expense claim and keeps no state itself. Values come from the entry that
 * the caller holds, each edit goes back through its change function as a partial draft, and the
 * button calls its record function.
 */
import { AttemptForm } from "@/features/finance/kit/attempt/attempt-form";
import { SendButton } from "@/features/finance/kit/attempt/send-button";
import { FinanceField } from "@/features/finance/kit/fields/finance-field";
import { SUPPLIER_CATEGORIES } from "@/features/finance/suppliers/supplier-tables";
import { BranchChoice } from "@/ui/forms/branch-choice";
import { Choices } from "@/ui/forms/choices";
import { Note } from "@/ui/text/note";
import type { ClaimEntry } from "./use-claim";

export function ClaimForm({ entry, branches }: { entry: ClaimEntry; branches: readonly { id: string; name: string }[] }) {
  // The date is taken from the entry and not from the draft, where it is null until somebody types
  // one. The first edit stores the text in the draft.
  const { draft, change, incurredOn, currency, frame, record } = entry;
  // The button gets the amount as typed, not parsed. The branch name is undefined as long as the
  // draft names none of the offered branches.
  const sum = { amount: draft.amount, currency, branch: branches.find(({ id }) => id === draft.branchId)?.name };
  return (
    <AttemptForm action="Record claim" {...frame} button={<SendButton label="Record claim" sum={sum} onPress={record} />}>
      <Note text="Becomes spending only once reimbursed." />
      <BranchChoice ground="panel" name="Branch" branches={branches} selectedId={draft.branchId} onSelect={(branchId) => change({ branchId })} />
      <Choices ground="panel" name="Category" options={SUPPLIER_CATEGORIES} selected={draft.category} onSelect={(category) => change({ category })} />
      <FinanceField label="Claim amount (₹)" keyboard="decimal-pad" value={draft.amount} onChangeText={(amount) => change({ amount })} />
      <FinanceField
        label="Incurred on (YYYY-MM-DD)"
        dateForm="YYYY-MM-DD"
        hint="Gym time"
        value={incurredOn}
        onChangeText={(text) => change({ incurredOn: text })}
      />
      <FinanceField label="Description (optional)" maxLength={500} value={draft.description} onChangeText={(description) => change({ description })} />
    </AttemptForm>
  );
}
