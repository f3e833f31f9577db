/*
 * Lets the user pick a claim that is still owed and enter how the money was paid back. The hook
 * supplies the draft, the claims on offer and the record function; this component only names the
 * claims and passes edits back.
 */
import { AttemptForm } from "@/features/finance/kit/attempt/attempt-form";
import { SendButton } from "@/features/finance/kit/attempt/send-button";
import { tellApart } from "@/features/finance/kit/records/tell-apart";
import type { ExpenseClaim } from "@/features/finance/suppliers/supplier-records";
import type { SupplierSection } from "@/features/finance/suppliers/use-suppliers-section";
import { PaidBackFields } from "@/features/finance/suppliers/verified-money-fields";
import { Choices } from "@/ui/forms/choices";
import { formatDay } from "@/ui/text/display-dates";
import { formatMinorCurrency } from "@/ui/text/money-format";
import { Note } from "@/ui/text/note";
import { useReimbursement } from "./use-reimbursement";

/** Pays staff back what they spent for the gym. */
export function ReimburseForm({ section, claims }: { section: SupplierSection; claims: readonly ExpenseClaim[] }) {
  // The whole list goes in and the hook returns the part still owed. The chosen claim is undefined
  // until one is picked, and so is the currency given to the money fields.
  const { draft, change, owed, chosen, drawer, sum, frame, record } = useReimbursement(section, claims);
  // The name is made of the sum still outstanding, not the sum claimed, and the day of the
  // expense.
  const nameOf = ({ outstandingAmountMinor, currency, incurredOn }: ExpenseClaim) =>
    `${formatMinorCurrency(outstandingAmountMinor, currency)} · ${formatDay(incurredOn)}`;
  // Two claims with the same outstanding sum and day would read alike, so tellApart also gets
  // their descriptions.
  const labelOf = tellApart(owed, nameOf, ({ description }) => description);
  return (
    <AttemptForm action="Reimburse" {...frame} button={<SendButton label="Record reimbursement" sum={sum} onPress={record} />}>
      {owed.length === 0 ? (
        <Note text="No open expense claims to reimburse." />
      ) : (
        <Choices
          ground="panel"
          name="Expense claim"
          options={owed.map((claim) => ({ value: claim.id, label: labelOf(claim) }))}
          selected={draft.claimId}
          onSelect={(claimId) => change({ claimId })}
        />
      )}
      <PaidBackFields draft={draft} change={change} amountLabel="Reimbursement amount" currency={chosen?.currency} drawer={drawer} />
    </AttemptForm>
  );
}
