import type { SupplierFinanceEvidenceKind, SupplierFinanceMethod } from "@/contracts/suppliers/supplier-values";
import type { FinanceAttemptRow } from "@/features/finance/kit/attempt/finance-attempt-store";

/** How money moved and what proves it, as a form holds it. Choosing another method keeps the texts of the first. */
export type MoneyDraft = {
  method: SupplierFinanceMethod;
  dateText: string;
  timeText: string;
  evidenceKind: SupplierFinanceEvidenceKind;
  evidenceReference: string;
  accountReference: string;
  externalReference: string;
  /** The movement of a drawer that cash is part of; empty while none is named. */
  cashMovementId: string;
};

export const NEW_MONEY: MoneyDraft = {
  method: "bank_transfer",
  dateText: "",
  timeText: "",
  evidenceKind: "bank_record",
  evidenceReference: "",
  accountReference: "",
  externalReference: "",
  cashMovementId: "",
};

/** Cash is proven by its movement alone, all other money by its evidence. */
export function proofOf({ method, ...draft }: MoneyDraft) {
  if (method === "cash") {
    return {
      method,
      evidenceKind: null,
      evidenceReference: null,
      accountReference: null,
      externalReference: null,
      cashMovementId: draft.cashMovementId.trim(),
    };
  }
  return {
    method,
    evidenceKind: draft.evidenceKind,
    evidenceReference: draft.evidenceReference.trim(),
    accountReference: draft.accountReference.trim(),
    externalReference: draft.externalReference.trim(),
    cashMovementId: null,
  };
}

/** For the validators. */
export function proofToCheck(draft: MoneyDraft) {
  const { method, evidenceKind, evidenceReference, accountReference, externalReference, cashMovementId } = draft;
  return {
    method,
    evidenceKind: method === "cash" ? "" : evidenceKind,
    evidenceReference,
    accountReference,
    externalReference,
    cashMovementChosen: cashMovementId.trim() !== "",
  };
}

export function proofRow(draft: MoneyDraft): FinanceAttemptRow {
  if (draft.method === "cash") return { label: "Cash movement", value: draft.cashMovementId.trim() };
  return { label: "Evidence", value: `${draft.evidenceKind}: ${draft.evidenceReference.trim()}` };
}
