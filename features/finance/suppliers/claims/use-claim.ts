import { useState } from "react";
import { businessToday } from "@/features/finance/kit/figures/report-days";
import { useSupplierWrite } from "@/features/finance/suppliers/use-supplier-write";
import type { SupplierSection } from "@/features/finance/suppliers/use-suppliers-section";
import { type ClaimDraft, type ExpenseClaimPayload, NEW_CLAIM, prepareClaim } from "./claim-record";

/** The sheet that holds the form. */
export const RECORD_CLAIM = "record-claim";

/** The claim being entered. It belongs to the tab: closing its sheet loses nothing. */
export function useClaim({ context, currency, timeZone, hostOf }: SupplierSection) {
  const [draft, setDraft] = useState(NEW_CLAIM);
  const today = timeZone ? businessToday(timeZone) : phoneToday();
  const { frame, submit } = useSupplierWrite<ExpenseClaimPayload>({
    context,
    command: "supplier-claim",
    host: hostOf(RECORD_CLAIM),
    send: ({ claims }, body) => claims.create(body),
  });
  return {
    draft,
    change: (part: Partial<ClaimDraft>) => setDraft((held) => ({ ...held, ...part })),
    incurredOn: draft.incurredOn ?? today,
    frame,
    record: () => submit(prepareClaim(draft, { currency, today })),
  };
}

function phoneToday(): string {
  const now = new Date();
  return [now.getFullYear(), now.getMonth() + 1, now.getDate()].map((part) => String(part).padStart(2, "0")).join("-");
}

export type ClaimEntry = ReturnType<typeof useClaim>;
