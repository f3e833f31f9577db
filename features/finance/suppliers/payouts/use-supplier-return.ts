import type { SupplierCredit, SupplierPayout } from "@/features/finance/suppliers/supplier-records";
import { useSupplierForm } from "@/features/finance/suppliers/use-supplier-form";
import type { SupplierSection } from "@/features/finance/suppliers/use-suppliers-section";
import { NEW_RETURN, prepareReturn, type ReturnDraft, returnableCredits, type SupplierReturnPayload } from "./credit-return";

/** The sheet that holds the form. */
export const VERIFY_RETURN = "verify-return";

export type SupplierReturnFacts = { section: SupplierSection; credits: readonly SupplierCredit[]; payouts: readonly SupplierPayout[] };

export function useSupplierReturn({ section, credits, payouts }: SupplierReturnFacts) {
  const { submit, ...form } = useSupplierForm<ReturnDraft, SupplierReturnPayload>({
    section,
    sheet: VERIFY_RETURN,
    command: "supplier-return",
    blank: NEW_RETURN,
    send: (api, body) => api.credits.verifyReturn(body),
  });
  const { draft } = form;
  const returnable = returnableCredits(credits);
  const credit = returnable.find(({ sourcePayoutId }) => sourcePayoutId === draft.sourcePayoutId);
  const payout = payouts.find(({ payoutId }) => payoutId === credit?.sourcePayoutId);
  return { ...form, returnable, credit, verify: () => submit(prepareReturn(draft, { credit, payout, timeZone: section.timeZone })) };
}
