/*
 * Keeps the draft of a credit return and derives the rest from it. The chosen id leads to a
 * credit, the credit to its payout and the payout to a branch. The drawer, the sum and the
 * prepared write all hang on that chain.
 */
import { tellApart } from "@/features/finance/kit/records/tell-apart";
import type { SupplierCredit, SupplierPayout } from "@/features/finance/suppliers/supplier-records";
import { useDrawer } from "@/features/finance/suppliers/use-drawer";
import { useSupplierForm } from "@/features/finance/suppliers/use-supplier-form";
import type { SupplierSection } from "@/features/finance/suppliers/use-suppliers-section";
import { changeMoney } from "@/features/finance/suppliers/verified-money";
import { formatMinorCurrency } from "@/ui/text/money-format";
import { NEW_RETURN, prepareReturn, type ReturnDraft, returnableCredits, type SupplierReturnPayload } from "./credit-return";

/** The sheet that holds the form. */
export const VERIFY_RETURN = "verify-return";

/**
 * Both lists must have been read before this is used, as neither may be null.
 */
export type SupplierReturnFacts = { section: SupplierSection; credits: readonly SupplierCredit[]; payouts: readonly SupplierPayout[] };

export function useSupplierReturn({ section, credits, payouts }: SupplierReturnFacts) {
  const { submit, ...form } = useSupplierForm<ReturnDraft, SupplierReturnPayload>({
    section,
    sheet: VERIFY_RETURN,
    command: "supplier-return",
    blank: NEW_RETURN,
    merge: changeMoney,
    payable: credits,
    send: (api, body) => api.credits.verifyReturn(body),
  });
  const { draft } = form;
  const returnable = returnableCredits(credits);
  // Searched among the returnable credits, so one that falls to zero after a reload counts as not
  // chosen, although the draft still holds its id.
  const credit = returnable.find(({ sourcePayoutId }) => sourcePayoutId === draft.sourcePayoutId);
  // A credit and its payout share the payout's id. Without a credit there is no id to match, so no
  // payout is found.
  const payoutOf = (from: SupplierCredit | undefined) => payouts.find(({ payoutId }) => payoutId === from?.sourcePayoutId);
  const payout = payoutOf(credit);
  const nameOf = ({ supplier, remainingAmountMinor, currency }: SupplierCredit) => `${supplier.name} · ${formatMinorCurrency(remainingAmountMinor, currency)}`;
  // Two credits of one supplier with 25000 left in the same currency would read alike, so the name
  // of the source payout's branch is supplied to tell them apart.
  const labelOf = tellApart(returnable, nameOf, (from) => section.branchName(payoutOf(from)?.branchId));
  // Money comes in here, and the branch is unknown until a credit and its payout are found.
  const drawer = useDrawer(section.context.businessId, draft, { direction: "inflow", branchId: payout?.branchId });
  const sum = {
    amount: draft.amount,
    currency: credit?.currency ?? section.currency,
    branch: section.branchName(payout?.branchId),
  };
  return {
    ...form,
    returnable: returnable.map((from) => ({ value: from.sourcePayoutId, label: labelOf(from) })),
    credit,
    drawer,
    sum,
    // If the credit or its payout is not found, the preparation returns a problem and no payload,
    // so a stale choice cannot become a return.
    verify: () => submit(prepareReturn(draft, { credit, payout, movements: drawer.movements.data }), draft.sourcePayoutId),
  };
}
