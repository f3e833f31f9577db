/*
 * Ties the payout draft to the shared supplier form, the drawer and the bills, and returns what
 * the payout form draws. A change passes through the payout's own merge rule, and the new draft
 * then decides which bills are offered and which drawer is used.
 */
import { billChoices } from "@/features/finance/suppliers/bills/bill-choices";
import { categoryLabel } from "@/features/finance/suppliers/supplier-tables";
import { useDrawer } from "@/features/finance/suppliers/use-drawer";
import { useSupplierForm } from "@/features/finance/suppliers/use-supplier-form";
import { useGymBranches } from "@/features/finance/suppliers/use-supplier-lists";
import type { SupplierTabProps } from "@/features/finance/suppliers/use-suppliers-section";
import { changePayout, NEW_PAYOUT, type PayoutDraft, preparePayout, type SupplierPayoutPayload } from "./payout-record";

/** The sheet that holds the form. */
export const RECORD_PAYOUT = "record-payout";

/** The payout being entered. It belongs to the tab: closing its sheet loses nothing. */
export function usePayout({ section, suppliers, bills }: SupplierTabProps) {
  const { context, currency } = section;
  const { businessId } = context;
  // `submit` is held back from the result, so the form is handed `record`, which prepares the
  // draft before anything is submitted.
  const { submit, ...form } = useSupplierForm<PayoutDraft, SupplierPayoutPayload>({
    section,
    sheet: RECORD_PAYOUT,
    command: "supplier-payout",
    blank: NEW_PAYOUT,
    merge: changePayout,
    payable: bills,
    send: ({ payouts }, body) => payouts.record(body),
  });
  const { draft } = form;
  const branches = useGymBranches(businessId);
  // Money leaves the gym here, so the drawer is asked for as an outflow at the branch chosen in
  // the draft.
  const drawer = useDrawer(businessId, draft, { direction: "outflow", branchId: draft.branchId });
  return {
    ...form,
    suppliers,
    bills: billChoices(
      bills.filter(({ supplier }) => supplier.id === draft.supplierId),
      ({ category }) => categoryLabel(category),
      section.branchName,
    ),
    branches,
    drawer,
    sum: { amount: draft.amount, currency, branch: section.branchName(draft.branchId) },
    // Gets the full list of bills and not the narrowed choices, since the preparation matches the
    // supplier itself. A draft with a problem is passed to `submit` as that problem, without a
    // payload.
    record: () => submit(preparePayout(draft, { suppliers, bills, movements: drawer.movements.data, currency }), draft.billId),
  };
}

export type PayoutEntry = ReturnType<typeof usePayout>;
