import { useMemo } from "react";
import { billChoices } from "@/features/finance/suppliers/bills/bill-choices";
import type { SupplierCredit } from "@/features/finance/suppliers/supplier-records";
import { categoryLabel } from "@/features/finance/suppliers/supplier-tables";
import { useSupplierForm } from "@/features/finance/suppliers/use-supplier-form";
import type { SupplierTabProps } from "@/features/finance/suppliers/use-suppliers-section";
import { type CreditDraft, NEW_CREDIT_ACTION, prepareCreditApplication, prepareWriteOff, type SupplierCreditPayload, sendCreditAction } from "./credit-actions";

/** The sheet that holds the form. */
export const CREDIT_ACTION = "credit-action";

/** What becomes of a credit, as it is being entered. It belongs to the tab: closing its sheet loses nothing. */
export function useCreditAction({ section, bills, credits }: Pick<SupplierTabProps, "section" | "bills"> & { credits: readonly SupplierCredit[] | null }) {
  const payable = useMemo(() => [...bills, ...(credits ?? [])], [bills, credits]);
  const { submit, ...form } = useSupplierForm<CreditDraft, SupplierCreditPayload>({
    section,
    sheet: CREDIT_ACTION,
    command: "supplier-credit",
    blank: NEW_CREDIT_ACTION,
    payable,
    send: sendCreditAction,
  });
  const { draft } = form;
  const { source, billId, amount } = draft;
  const bill = bills.find(({ id }) => id === billId);
  const sumOf = (settled: { currency: string; branchId: string } | null | undefined) => ({
    amount,
    currency: settled?.currency ?? section.currency,
    branch: section.branchName(settled?.branchId),
  });
  return {
    ...form,
    bills: billChoices(bills, ({ supplier, category }) => `${supplier.name} · ${categoryLabel(category)}`, section.branchName),
    /** What each button sends: one amount, in the currency and at the branch of the bill or of the credit. */
    sums: { applied: sumOf(bill ?? source), writtenOff: sumOf(source) },
    apply: () => submit(prepareCreditApplication(draft, bills), billId),
    writeOff: () => submit(prepareWriteOff(draft), source?.id),
  };
}

export type CreditAction = ReturnType<typeof useCreditAction>;
