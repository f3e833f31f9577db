/*
 * Holds the form for a new supplier bill. The draft lives in the shared supplier form, the gym's
 * branches are read beside it, and pressing record prepares the draft before anything is submitted
 * to bills.create.
 */
import type { Supplier } from "@/features/finance/suppliers/supplier-records";
import { useSupplierForm } from "@/features/finance/suppliers/use-supplier-form";
import { useGymBranches } from "@/features/finance/suppliers/use-supplier-lists";
import type { SupplierSection } from "@/features/finance/suppliers/use-suppliers-section";
import { type BillDraft, NEW_BILL, prepareBill, type SupplierBillPayload } from "./bill-record";

/** The sheet that holds the form. */
export const RECORD_BILL = "record-bill";

export function useBillRecord(section: SupplierSection, suppliers: readonly Supplier[]) {
  const branches = useGymBranches(section.context.businessId);
  const { submit, ...form } = useSupplierForm<BillDraft, SupplierBillPayload>({
    section,
    sheet: RECORD_BILL,
    command: "supplier-bill",
    blank: NEW_BILL,
    send: ({ bills }, body) => bills.create(body),
  });
  // Preparing at the press means that the draft is checked against the suppliers and branches of
  // the latest render, not those from when the sheet was opened.
  return { ...form, branches, record: () => submit(prepareBill(form.draft, { suppliers, branches: branches.data, currency: section.currency })) };
}
