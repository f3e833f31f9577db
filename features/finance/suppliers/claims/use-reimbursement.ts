import { useState } from "react";
import type { ExpenseClaim } from "@/features/finance/suppliers/supplier-records";
import { useSupplierWrite } from "@/features/finance/suppliers/use-supplier-write";
import type { SupplierSection } from "@/features/finance/suppliers/use-suppliers-section";
import { type ClaimReimbursementPayload, claimsToReimburse, NEW_REIMBURSEMENT, prepareReimbursement, type ReimbursementDraft } from "./reimbursement";

/** The sheet that holds the form. */
export const REIMBURSE = "reimburse-claim";

export function useReimbursement({ context, timeZone, hostOf }: SupplierSection, claims: readonly ExpenseClaim[]) {
  const [draft, setDraft] = useState(NEW_REIMBURSEMENT);
  const { frame, submit } = useSupplierWrite<ClaimReimbursementPayload>({
    context,
    command: "supplier-reimburse",
    host: hostOf(REIMBURSE),
    send: (api, body) => api.claims.reimburse(body),
  });
  return {
    draft,
    change: (part: Partial<ReimbursementDraft>) => setDraft((held) => ({ ...held, ...part })),
    owed: claimsToReimburse(claims),
    chosen: claims.find(({ id }) => id === draft.claimId),
    frame,
    record: () => submit(prepareReimbursement(draft, { claims, timeZone })),
  };
}
