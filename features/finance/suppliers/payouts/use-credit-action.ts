import { useState } from "react";
import { useSupplierWrite } from "@/features/finance/suppliers/use-supplier-write";
import type { SupplierTabProps } from "@/features/finance/suppliers/use-suppliers-section";
import { type CreditDraft, NEW_CREDIT_ACTION, prepareCreditApplication, prepareWriteOff, type SupplierCreditPayload, sendCreditAction } from "./credit-actions";

/** The sheet that holds the form. */
export const CREDIT_ACTION = "credit-action";

export function useCreditAction({ section, bills }: Pick<SupplierTabProps, "section" | "bills">) {
  const [draft, setDraft] = useState(NEW_CREDIT_ACTION);
  const { frame, submit } = useSupplierWrite<SupplierCreditPayload>({
    context: section.context,
    command: "supplier-credit",
    host: section.hostOf(CREDIT_ACTION),
    send: sendCreditAction,
  });
  return {
    draft,
    change: (part: Partial<CreditDraft>) => setDraft((held) => ({ ...held, ...part })),
    bills,
    frame,
    apply: () => submit(prepareCreditApplication(draft, bills)),
    writeOff: () => submit(prepareWriteOff(draft)),
  };
}

export type CreditAction = ReturnType<typeof useCreditAction>;
