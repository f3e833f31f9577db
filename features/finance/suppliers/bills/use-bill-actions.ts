import { useState } from "react";
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import type { SupplierBill } from "@/features/finance/suppliers/supplier-records";
import { useSupplierWrite } from "@/features/finance/suppliers/use-supplier-write";
import type { SupplierSection } from "@/features/finance/suppliers/use-suppliers-section";
import { useSignalledQuery } from "@/ui/loading/use-signalled-query";
import {
  type BillActionDraft,
  type BillActionPayload,
  NEW_BILL_ACTION,
  prepareAdjustment,
  prepareBilledAmount,
  prepareDispute,
  prepareResolution,
  sendBillAction,
} from "./bill-actions";

export const BILL_ACTION_PANELS = [
  { value: "amount", label: "Billed amount" },
  { value: "adjust", label: "Adjust" },
  { value: "dispute", label: "Dispute" },
  { value: "resolve", label: "Resolve dispute" },
  { value: "history", label: "History" },
] as const;

type BillActionPanel = (typeof BILL_ACTION_PANELS)[number]["value"];

/** What can be done with one bill, and what was. */
export function useBillActions({ context, signal, hostOf }: SupplierSection, bill: SupplierBill) {
  const { businessId } = context;
  const [draft, setDraft] = useState(NEW_BILL_ACTION);
  // Each choice of a panel reads the history anew.
  const [{ panel, choices }, setPanel] = useState<{ panel: BillActionPanel; choices: number }>({ panel: "amount", choices: 0 });
  const history = useSignalledQuery(signal, () => requireBusinessApi(businessId).supplierFinance.bills.history({ billId: bill.id }), [
    businessId,
    bill.id,
    choices,
  ]);
  const { frame, submit } = useSupplierWrite<BillActionPayload>({
    context,
    command: "supplier-bill-action",
    targetId: bill.id,
    host: hostOf(bill.id),
    send: sendBillAction,
  });
  return {
    bill,
    draft,
    change: (part: Partial<BillActionDraft>) => setDraft((held) => ({ ...held, ...part })),
    panel,
    choosePanel: (chosen: BillActionPanel) => setPanel((last) => ({ panel: chosen, choices: last.choices + 1 })),
    history,
    frame,
    recordAmount: () => submit(prepareBilledAmount(draft, bill)),
    adjust: () => submit(prepareAdjustment(draft, bill)),
    dispute: () => submit(prepareDispute(draft, bill)),
    resolve: () => submit(prepareResolution(draft, bill)),
  };
}

export type BillActions = ReturnType<typeof useBillActions>;
