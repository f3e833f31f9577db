import { useState } from "react";
import { AttemptForm } from "@/features/finance/kit/attempt-form";
import { FinanceField } from "@/features/finance/kit/finance-field";
import { QueryPanel } from "@/features/finance/kit/query-panel";
import type { Supplier } from "@/features/finance/suppliers/supplier-records";
import { SUPPLIER_CATEGORIES } from "@/features/finance/suppliers/supplier-tables";
import { useGymBranches } from "@/features/finance/suppliers/use-gym-branches";
import { useSupplierWrite } from "@/features/finance/suppliers/use-supplier-write";
import type { SupplierSection } from "@/features/finance/suppliers/use-suppliers-section";
import { ActionButton } from "@/ui/blocks/action-button";
import { BranchChoice } from "@/ui/forms/branch-choice";
import { Choices } from "@/ui/forms/choices";
import { type BillDraft, NEW_BILL, prepareBill, type SupplierBillPayload } from "./bill-record";

/** The sheet that holds the form. */
export const RECORD_BILL = "record-bill";

const KNOWLEDGE = [
  { value: "billed", label: "Billed amount known" },
  { value: "awaiting", label: "Awaiting bill" },
] as const;

export function BillRecordForm({ section, suppliers }: { section: SupplierSection; suppliers: readonly Supplier[] }) {
  const [draft, setDraft] = useState(NEW_BILL);
  const change = (part: Partial<BillDraft>) => setDraft((held) => ({ ...held, ...part }));
  const branches = useGymBranches(section);
  const { frame, submit } = useSupplierWrite<SupplierBillPayload>({
    context: section.context,
    command: "supplier-bill",
    host: section.hostOf(RECORD_BILL),
    send: ({ bills }, body) => bills.create(body),
  });
  const record = () => submit(prepareBill(draft, { suppliers, branches: branches.data, currency: section.currency }));
  return (
    <AttemptForm action="Record bill" {...frame} button={<ActionButton label="Record bill" onPress={record} />}>
      <Choices
        name="Supplier"
        sideways
        options={suppliers.map(({ id, name }) => ({ value: id, label: name }))}
        selected={draft.supplierId}
        onSelect={(supplierId) => change({ supplierId })}
      />
      <QueryPanel query={branches} what="branches" section="Finance">
        {(open) => <BranchChoice name="Branch" branches={open} selectedId={draft.branchId} onSelect={(branchId) => change({ branchId })} />}
      </QueryPanel>
      <Choices name="Category" options={SUPPLIER_CATEGORIES} selected={draft.category} onSelect={(category) => change({ category })} />
      <Choices
        name="Amount"
        options={KNOWLEDGE}
        selected={draft.known ? "billed" : "awaiting"}
        onSelect={(knowledge) => change({ known: knowledge === "billed" })}
      />
      {draft.known ? (
        <FinanceField label="Billed amount (₹)" keyboard="decimal-pad" value={draft.amount} onChangeText={(amount) => change({ amount })} />
      ) : null}
      <FinanceField label="Reference (optional)" maxLength={120} value={draft.reference} onChangeText={(reference) => change({ reference })} />
      <FinanceField label="Due date (YYYY-MM-DD)" hint="Optional · gym time" value={draft.dueOn} onChangeText={(dueOn) => change({ dueOn })} />
    </AttemptForm>
  );
}
