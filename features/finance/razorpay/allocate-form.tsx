/*
 * Lets staff pick an invoice, an amount and a receiving branch for a captured payment, and shows
 * the result for review before it is sent. One hook holds the state of both steps: while it has no
 * review the choices are on screen, and once it has one the review rows replace them. The review
 * button leads into the second step, the quiet button back out of it, and the confirming button
 * exists only there.
 */
import { AttemptForm } from "@/features/finance/kit/attempt/attempt-form";
import { MoneyButton, SendButton } from "@/features/finance/kit/attempt/send-button";
import { BranchField } from "@/features/finance/kit/fields/branch-field";
import { FinanceField } from "@/features/finance/kit/fields/finance-field";
import { QueryPanel } from "@/features/finance/kit/records/query-panel";
import { ReviewCard } from "@/features/finance/kit/records/review-card";
import { ActionButton } from "@/ui/blocks/action-button";
import { EmptyState } from "@/ui/blocks/state-panels";
import { Choices } from "@/ui/forms/choices";
import { formatMinorCurrency } from "@/ui/text/money-format";
import { type CaptureAllocation, useCaptureAllocation } from "./use-capture-allocation";

/** Settles an invoice with captured money, after a look at what will be sent; the rest stays the member's advance. */
export function AllocateForm(props: CaptureAllocation) {
  const allocation = useCaptureAllocation(props);
  // Stands after the hook call so that the hooks run on each render, whatever canAllocate says.
  if (!props.canAllocate) return <EmptyState title="Allocation unavailable" detail="Your finance access does not include confirming payments." />;
  const { currency, amountMinor } = props.capture;
  const { register, eligible, review, backToChoices, reviewAllocation, form, write, confirm } = allocation;
  // Built on each render but shown only with a review, hence the optional access to its sum.
  const buttons = (
    <>
      <MoneyButton label="Confirm allocation" sum={review?.sum} onPress={confirm} />
      <ActionButton variant="quiet" label="Back to choices" onPress={backToChoices} />
    </>
  );
  // The button and the panel test the same conditions in the same order. A review comes first, so
  // it stays on screen even if the eligible list turns empty meanwhile. Without a review, an empty
  // list gives the form false in place of a button, next to the notice that nothing can be
  // allocated.
  return (
    <AttemptForm
      action={`Allocate ${formatMinorCurrency(amountMinor, currency)}`}
      form={form}
      write={write}
      host={props.host}
      button={review ? buttons : eligible.length > 0 && <SendButton label="Review allocation" onPress={reviewAllocation} />}
    >
      <QueryPanel query={register} what="invoices" section="Finance">
        {() =>
          review ? (
            <ReviewCard intro="Review: this sends the frozen allocation below. Check the member, amount and invoice before allocating." rows={review.rows} />
          ) : eligible.length === 0 ? (
            <EmptyState title="No allocatable invoices" detail={`No active ${currency} invoice still owes money, so this capture cannot be allocated yet.`} />
          ) : (
            <Allocation allocation={allocation} currency={currency} />
          )
        }
      </QueryPanel>
    </AttemptForm>
  );
}

/**
 * Derived from the hook's return value, so a field renamed or removed there shows up as a type
 * error here.
 */
type AllocationProps = { allocation: ReturnType<typeof useCaptureAllocation>; currency: string };

/**
 * Has no state of its own: values and setters come from the hook called in the parent. Being
 * unmounted while the review card is shown therefore does not by itself lose what was entered.
 */
function Allocation({ allocation, currency }: AllocationProps) {
  const { eligible, invoice, setInvoiceId, amount, setAmount, branches, branchId, setPickedBranchId } = allocation;
  // The amount stays text while it is typed. Its label uses the rupee sign for INR and the plain
  // code otherwise, so USD reads "Amount to allocate (USD)". The invoice may be absent, which
  // leaves no option selected.
  return (
    <>
      <Choices
        ground="panel"
        name="Invoice"
        options={eligible.map((one) => ({
          value: one.id,
          label: `${one.invoiceReference} · ${one.memberName} · ${formatMinorCurrency(one.outstandingAmountMinor, one.currency)}`,
        }))}
        selected={invoice?.id}
        onSelect={setInvoiceId}
      />
      <FinanceField label={`Amount to allocate (${currency === "INR" ? "₹" : currency})`} keyboard="decimal-pad" value={amount} onChangeText={setAmount} />
      <BranchField name="Receiving branch" branches={branches} selectedId={branchId} onSelect={setPickedBranchId} />
    </>
  );
}
