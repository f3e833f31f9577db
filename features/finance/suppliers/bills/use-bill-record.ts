import { useState } from "react";
import type { Supplier } from "@/features/finance/suppliers/supplier-records";
import { useGymBranches } from "@/features/finance/suppliers/use-supplier-lists";
import { useSupplierWrite } from "@/features/finance/suppliers/use-supplier-write";
import type { SupplierSection } from "@/features/finance/suppliers/use-suppliers-section";
import { type BillDraft, NEW_BILL, prepareBill, type SupplierBillPayload } from "./bill-record";

/** The sheet that holds the form. */
export const RECORD_BILL = "record-bill";

export function useBillRecord(section: SupplierSection, suppliers: readonly Supplier[]) {
  const [draft, setDraft] = useState(NEW_BILL);
  const branches = useGymBranches(section);
  const { frame, submit } = useSupplierWrite<SupplierBillPayload>({
    context: section.context,
    command: "supplier-bill",
    host: section.hostOf(RECORD_BILL),
    send: ({ bills }, body) => bills.create(body),
  });
  return {
    draft,
    change: (part: Partial<BillDraft>) => setDraft((held) => ({ ...held, ...part })),
    branches,
    frame,
    record: () => submit(prepareBill(draft, { suppliers, branches: branches.data, currency: section.currency })),
  };
}
