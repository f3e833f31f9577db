import { useState } from "react";
import type { SupplierCredit, SupplierPayout } from "@/features/finance/suppliers/supplier-records";
import { useSupplierWrite } from "@/features/finance/suppliers/use-supplier-write";
import type { SupplierSection } from "@/features/finance/suppliers/use-suppliers-section";
import { NEW_RETURN, prepareReturn, type ReturnDraft, returnableCredits, type SupplierReturnPayload } from "./credit-return";

/** The sheet that holds the form. */
export const VERIFY_RETURN = "verify-return";

export type SupplierReturnFacts = { section: SupplierSection; credits: readonly SupplierCredit[]; payouts: readonly SupplierPayout[] };

export function useSupplierReturn({ section: { context, timeZone, hostOf }, credits, payouts }: SupplierReturnFacts) {
  const [draft, setDraft] = useState(NEW_RETURN);
  const { frame, submit } = useSupplierWrite<SupplierReturnPayload>({
    context,
    command: "supplier-return",
    host: hostOf(VERIFY_RETURN),
    send: (api, body) => api.credits.verifyReturn(body),
  });
  const returnable = returnableCredits(credits);
  const credit = returnable.find(({ sourcePayoutId }) => sourcePayoutId === draft.sourcePayoutId);
  const payout = payouts.find(({ payoutId }) => payoutId === credit?.sourcePayoutId);
  return {
    draft,
    change: (part: Partial<ReturnDraft>) => setDraft((held) => ({ ...held, ...part })),
    returnable,
    credit,
    frame,
    verify: () => submit(prepareReturn(draft, { credit, payout, timeZone })),
  };
}
