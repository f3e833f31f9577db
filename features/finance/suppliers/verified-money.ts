import type { SupplierFinanceEvidenceKind, SupplierFinanceMethod } from "@/contracts/suppliers/supplier-values";
import type { CashMovement } from "@/features/finance/cash/cash-records";
import type { FinanceAttemptRow } from "@/features/finance/kit/attempt/finance-attempt-store";
import { formatMinorCurrency } from "@/ui/text/money-format";

/** How money moved and what proves it, as a form holds it. Choosing another method keeps the texts of the first. */
export type MoneyDraft = {
  method: SupplierFinanceMethod;
  dateText: string;
  timeText: string;
  evidenceKind: SupplierFinanceEvidenceKind;
  evidenceReference: string;
  accountReference: string;
  externalReference: string;
  cashSessionId: string | null;
  /** The movement of that session that the cash was; empty while none is chosen. */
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
  cashSessionId: null,
  cashMovementId: "",
};

/** Another drawer has other movements. */
export function changeMoney<Draft extends MoneyDraft>(draft: Draft, change: Partial<Draft>): Draft {
  return { ...draft, ...(change.cashSessionId !== undefined && { cashMovementId: "" }), ...change };
}

/** Cash is proven by its movement alone, all other money by its evidence. */
export function proofOf({ method, ...draft }: MoneyDraft) {
  if (method === "cash") {
    return {
      method,
      evidenceKind: null,
      evidenceReference: null,
      accountReference: null,
      externalReference: null,
      cashMovementId: draft.cashMovementId,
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
    cashMovementChosen: cashMovementId !== "",
  };
}

/** `movements` are those of the chosen session; null while they are not read. */
export function proofRow(draft: MoneyDraft, movements: readonly CashMovement[] | null): FinanceAttemptRow {
  if (draft.method === "cash") {
    const movement = movements?.find(({ id }) => id === draft.cashMovementId);
    const value = movement ? `${movement.kind} · ${formatMinorCurrency(movement.amountMinor, movement.currency)}` : draft.cashMovementId;
    return { label: "Cash movement", value };
  }
  return { label: "Evidence", value: `${draft.evidenceKind}: ${draft.evidenceReference.trim()}` };
}
