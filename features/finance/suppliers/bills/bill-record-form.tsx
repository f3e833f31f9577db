/*
 * Draws the form for recording a new supplier bill, from supplier and branch to amount and due
 * date. useBillRecord holds the draft, loads the branches and provides record, which the send
 * button calls. Every field is controlled by the draft and passes its edit back through change.
 * The amount field is there only while the billed amount is marked as known.
 */
import { AttemptForm } from "@/features/finance/kit/attempt/attempt-form";
import { SendButton } from "@/features/finance/kit/attempt/send-button";
import { BranchField } from "@/features/finance/kit/fields/branch-field";
import { FinanceField } from "@/features/finance/kit/fields/finance-field";
import { SupplierChoice } from "@/features/finance/suppliers/supplier-choice";
import type { Supplier } from "@/features/finance/suppliers/supplier-records";
import { SUPPLIER_CATEGORIES } from "@/features/finance/suppliers/supplier-tables";
import type { SupplierSection } from "@/features/finance/suppliers/use-suppliers-section";
import { Choices } from "@/ui/forms/choices";
import { useBillRecord } from "./use-bill-record";

/**
 * The draft stores a boolean, so the form translates both ways: known true selects "billed", and
 * choosing "awaiting" sets it to false. These values belong to the choice alone; prepareBill
 * writes its own "awaiting_bill" into the payload.
 */
const KNOWLEDGE = [
  { value: "billed", label: "Billed amount known" },
  { value: "awaiting", label: "Awaiting bill" },
] as const;

export function BillRecordForm({ section, suppliers }: { section: SupplierSection; suppliers: readonly Supplier[] }) {
  const { draft, change, branches, frame, record } = useBillRecord(section, suppliers);
  // The sum for the send button carries null as its amount while the bill is awaited, even if text
  // is left in the draft. The branch name is undefined until the branches are loaded and one of
  // them is chosen.
  const sum = { amount: draft.known ? draft.amount : null, currency: section.currency, branch: branches.data?.find(({ id }) => id === draft.branchId)?.name };
  return (
    <AttemptForm action="Record bill" {...frame} button={<SendButton label="Record bill" sum={sum} onPress={record} />}>
      <SupplierChoice suppliers={suppliers} selectedId={draft.supplierId} onSelect={(supplierId) => change({ supplierId })} />
      <BranchField branches={branches} selectedId={draft.branchId} onSelect={(branchId) => change({ branchId })} />
      <Choices ground="panel" name="Category" options={SUPPLIER_CATEGORIES} selected={draft.category} onSelect={(category) => change({ category })} />
      <Choices
        name="Amount"
        options={KNOWLEDGE}
        selected={draft.known ? "billed" : "awaiting"}
        onSelect={(knowledge) => change({ known: knowledge === "billed" })}
      />
      {draft.known ? (
        <FinanceField label="Billed amount (₹)" keyboard="decimal-pad" value={draft.amount} onChangeText={(amount) => change({ amount })} />
      ) : null}
      <FinanceField label="Reference (optional)" isReference value={draft.reference} onChangeText={(reference) => change({ reference })} />
      <FinanceField
        label="Due date (YYYY-MM-DD)"
        dateForm="YYYY-MM-DD"
        hint="Optional · gym time"
        value={draft.dueOn}
        onChangeText={(dueOn) => change({ dueOn })}
      />
    </AttemptForm>
  );
}
