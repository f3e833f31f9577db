/*
 * Offers two ways to use up the credit left on a payout: applying it to a bill or writing it off.
 * Both share one draft with its source payout and amount, and each has its own button, shown by
 * its own permission. The draft and both submit functions come from the action passed in.
 */
import { AttemptForm } from "@/features/finance/kit/attempt/attempt-form";
import { MoneyButton } from "@/features/finance/kit/attempt/send-button";
import { FinanceField } from "@/features/finance/kit/fields/finance-field";
import type { SupplierPayout, SupplierPermissions } from "@/features/finance/suppliers/supplier-records";
import { Choices } from "@/ui/forms/choices";
import { Note } from "@/ui/text/note";
import { creditSource } from "./credit-actions";
import type { CreditAction } from "./use-credit-action";

type CreditActionFormProps = { action: CreditAction; payouts: readonly SupplierPayout[]; permissions: SupplierPermissions };

/** Uses up what is left of a payout. Both ways take the one amount, each in its own currency. */
export function CreditActionForm({ action, payouts, permissions }: CreditActionFormProps) {
  // The one typed amount has two sums, because applying and writing off may each show it in
  // another currency.
  const { draft, change, bills, sums, frame, apply, writeOff } = action;
  // Gives 1 for a used-up payout and 0 for any other, so that the sort can subtract.
  const hasNoneLeft = ({ remainingCreditMinor }: SupplierPayout) => Number(remainingCreditMinor === 0);
  // Sorting works in place, so the read-only list is copied first. Remaining credits of 0, 500, 0
  // and 200 come out as 500, 200, 0 and 0, since equal ones keep their order. Used-up payouts stay
  // at the end and can still be chosen.
  const sources = [...payouts].sort((a, b) => hasNoneLeft(a) - hasNoneLeft(b)).map(creditSource);
  // The form's own button is null because each of the two ways brings its own further down.
  return (
    <AttemptForm action="Credit action" {...frame} button={null}>
      <Note text="Apply remaining credit to a later bill, or write it off." />
      <Choices
        ground="panel"
        name="Source payout"
        sideways
        empty="No verified payouts yet."
        options={sources.map(({ id, label }) => ({ value: id, label }))}
        selected={draft.source?.id}
        onSelect={(chosen) => change({ source: sources.find(({ id }) => id === chosen) ?? null })}
      />
      {permissions.canApplyCredit ? (
        <Choices
          ground="panel"
          name="Target bill"
          sideways
          empty="No supplier bills."
          options={bills}
          selected={draft.billId}
          onSelect={(billId) => change({ billId })}
        />
      ) : null}
      <FinanceField label="Amount (₹)" keyboard="decimal-pad" value={draft.amount} onChangeText={(amount) => change({ amount })} />
      {permissions.canApplyCredit ? <MoneyButton label="Apply credit" sum={sums.applied} onPress={apply} /> : null}
      {permissions.canWriteOff ? (
        <>
          <FinanceField label="Write-off reason" maxLength={1000} value={draft.reason} onChangeText={(reason) => change({ reason })} />
          <MoneyButton variant="quiet" label="Write off unrecoverable credit" sum={sums.writtenOff} onPress={writeOff} />
        </>
      ) : null}
    </AttemptForm>
  );
}
