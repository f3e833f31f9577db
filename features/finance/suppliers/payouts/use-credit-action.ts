import { useSupplierForm } from "@/features/finance/suppliers/use-supplier-form";
import type { SupplierTabProps } from "@/features/finance/suppliers/use-suppliers-section";
import { type CreditDraft, NEW_CREDIT_ACTION, prepareCreditApplication, prepareWriteOff, type SupplierCreditPayload, sendCreditAction } from "./credit-actions";

/** The sheet that holds the form. */
export const CREDIT_ACTION = "credit-action";

/** What becomes of a credit, as it is being entered. It belongs to the tab: closing its sheet loses nothing. */
export function useCreditAction({ section, bills }: Pick<SupplierTabProps, "section" | "bills">) {
  const { submit, ...form } = useSupplierForm<CreditDraft, SupplierCreditPayload>({
    section,
    sheet: CREDIT_ACTION,
    command: "supplier-credit",
    blank: NEW_CREDIT_ACTION,
    send: sendCreditAction,
  });
  const { draft } = form;
  return { ...form, bills, apply: () => submit(prepareCreditApplication(draft, bills)), writeOff: () => submit(prepareWriteOff(draft)) };
}

export type CreditAction = ReturnType<typeof useCreditAction>;
