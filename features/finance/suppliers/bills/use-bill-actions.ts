/*
 * Keeps one form draft for the four actions on a bill and sends whichever is prepared. The caller
 * passes the newest record of the bill; the hook works on a held copy of it, builds a payload from
 * draft and copy, and submits that through the shared supplier form. An amount that comes back is
 * written into the section's bill list. The history is a query of its own, tied to the choice of
 * panel.
 */
import { useState } from "react";
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import type { SupplierBill } from "@/features/finance/suppliers/supplier-records";
import { useSupplierForm } from "@/features/finance/suppliers/use-supplier-form";
import type { SupplierSection } from "@/features/finance/suppliers/use-suppliers-section";
import { useHeld } from "@/ui/forms/use-held";
import { useOnlineQuery } from "@/ui/loading/online-query";
import {
  type BillActionDraft,
  type BillActionPayload,
  NEW_BILL_ACTION,
  prepareAdjustment,
  prepareBilledAmount,
  prepareDispute,
  prepareResolution,
  sendBillAction,
  withAmount,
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
export function useBillActions(section: SupplierSection, newest: SupplierBill) {
  const { businessId } = section.context;
  const { id: billId } = newest;
  // Each choice of a panel reads the history anew.
  const [{ panel, choices }, setPanel] = useState<{ panel: BillActionPanel; choices: number }>({ panel: "amount", choices: 0 });
  const history = useOnlineQuery(() => requireBusinessApi(businessId).supplierFinance.bills.history({ billId }), [businessId, billId, choices]);
  const { submit, ...form } = useSupplierForm<BillActionDraft, BillActionPayload>({
    section,
    sheet: billId,
    command: "supplier-bill-action",
    targetId: billId,
    blank: NEW_BILL_ACTION,
    // Null means that there is no amount to write back, and the list stays as it is. The test is
    // for null because 0 is an amount too.
    async send(api, body) {
      const amountMinor = await sendBillAction(api, body);
      if (amountMinor !== null) section.amendBills((list) => withAmount(list, billId, amountMinor));
    },
  });
  // The draft counts as untouched only while it is the very NEW_BILL_ACTION object given as blank,
  // so an equal copy of it would pass for something typed.
  const { draft, frame } = form;
  // An adjustment names the amount that it was typed on, so that the server can tell of a colleague's.
  const bill = useHeld(newest, draft !== NEW_BILL_ACTION && !frame.form.beginsAnew);
  const recordAmount = () => {
    // With 50000 held and 45000 now in the newest record, nothing is submitted and the form shows
    // the message below.
    if (newest.effectiveAmountMinor === bill.effectiveAmountMinor) return submit(prepareBilledAmount(draft, bill));
    // A billed amount names none before it.
    frame.form.holdBack("The amount of this bill has changed meanwhile.");
  };
  return {
    ...form,
    bill,
    branchName: section.branchName(bill.branchId),
    panel,
    // The count rises even if the panel is shown already: choosing the history twice goes from 1
    // to 2, which still changes what the query depends on.
    choosePanel: (chosen: BillActionPanel) => setPanel((last) => ({ panel: chosen, choices: last.choices + 1 })),
    history,
    recordAmount,
    adjust: () => submit(prepareAdjustment(draft, bill)),
    dispute: () => submit(prepareDispute(draft, bill)),
    resolve: () => submit(prepareResolution(draft, bill)),
  };
}

export type BillActions = ReturnType<typeof useBillActions>;
