/*
 * Joins the reimbursement draft to the claims and to the cash drawer that the money may have come
 * from. The draft names the claim; from it follow the currency and branch for the button, and
 * record prepares the payload from the same draft, claims and movements.
 */
import type { ExpenseClaim } from "@/features/finance/suppliers/supplier-records";
import { useDrawer } from "@/features/finance/suppliers/use-drawer";
import { useSupplierForm } from "@/features/finance/suppliers/use-supplier-form";
import type { SupplierSection } from "@/features/finance/suppliers/use-suppliers-section";
import { changeMoney } from "@/features/finance/suppliers/verified-money";
import { type ClaimReimbursementPayload, claimsToReimburse, NEW_REIMBURSEMENT, prepareReimbursement, type ReimbursementDraft } from "./reimbursement";

/** The sheet that holds the form. */
export const REIMBURSE = "reimburse-claim";

export function useReimbursement(section: SupplierSection, claims: readonly ExpenseClaim[]) {
  const { submit, ...form } = useSupplierForm<ReimbursementDraft, ClaimReimbursementPayload>({
    section,
    sheet: REIMBURSE,
    command: "supplier-reimburse",
    blank: NEW_REIMBURSEMENT,
    merge: changeMoney,
    payable: claims,
    send: (api, body) => api.claims.reimburse(body),
  });
  const { draft } = form;
  // Looked up among all claims, not only those owed, so a claim that becomes reimbursed while the
  // form is open is still found.
  const chosen = claims.find(({ id }) => id === draft.claimId);
  // Money paid back to staff leaves the drawer, hence outflow.
  const drawer = useDrawer(section.context.businessId, draft, { direction: "outflow" });
  return {
    ...form,
    owed: claimsToReimburse(claims),
    chosen,
    drawer,
    sum: {
      amount: draft.amount,
      currency: chosen?.currency ?? section.currency,
      branch: section.branchName(chosen?.branchId),
    },
    // The movements are passed as far as they are read; prepareReimbursement accepts null for
    // them.
    record: () => submit(prepareReimbursement(draft, { claims, movements: drawer.movements.data }), draft.claimId),
  };
}
