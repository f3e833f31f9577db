/*
 * Turns the typed draft of a supplier's refund into a write that is ready to submit. The amount
 * and time texts are parsed first, then one validation sees them together with the chosen credit
 * and the payout behind it, and a draft that passes yields a payload plus the rows that describe
 * it. Supplier and currency come from the credit and the branch from the payout, so none of the
 * three is typed.
 */
import type { CashMovement } from "@/features/finance/cash/cash-records";
import type { PreparedWrite } from "@/features/finance/kit/attempt/attempt-form";
import { joinMoneyTime } from "@/features/finance/kit/fields/money-time-fields";
import { parseRupeesToMinor } from "@/features/finance/kit/fields/parse-rupees";
import { moneyMethodLabel } from "@/features/finance/kit/money-words";
import { parseMoneyAt } from "@/features/finance/suppliers/money-at";
import type { Body, SupplierApi, SupplierCredit, SupplierPayout } from "@/features/finance/suppliers/supplier-records";
import { validateCreditReturn } from "@/features/finance/suppliers/supplier-validators";
import { type MoneyDraft, NEW_MONEY, proofOf, proofRow, proofToCheck } from "@/features/finance/suppliers/verified-money";
import { formatMinorCurrency } from "@/ui/text/money-format";

export type SupplierReturnPayload = Body<SupplierApi["credits"]["verifyReturn"]>;

export type ReturnDraft = MoneyDraft & { sourcePayoutId: string | null; amount: string };

/**
 * A null source means that no credit is chosen yet.
 */
export const NEW_RETURN: ReturnDraft = { ...NEW_MONEY, sourcePayoutId: null, amount: "" };

/**
 * A credit that is down to zero drops out, so it can neither be offered nor be found again as the
 * chosen one.
 */
export function returnableCredits(credits: readonly SupplierCredit[]): SupplierCredit[] {
  return credits.filter(({ remainingAmountMinor }) => remainingAmountMinor > 0);
}

type ReturnFacts = {
  /** The chosen credit, while something of it remains. */
  credit: Pick<SupplierCredit, "supplier" | "currency"> | undefined;
  /** The payout that the credit comes from. */
  payout: Pick<SupplierPayout, "payoutId" | "branchId"> | undefined;
  /** Of the chosen drawer; null while they are not read. */
  movements: readonly CashMovement[] | null;
};

export function prepareReturn(draft: ReturnDraft, { credit, payout, movements }: ReturnFacts): PreparedWrite<SupplierReturnPayload> {
  const amountMinor = parseRupeesToMinor(draft.amount, credit?.currency);
  const moneyAt = parseMoneyAt(joinMoneyTime(draft.dateText, draft.timeText));
  // A time that does not parse becomes null instead of ending the work here, so the validator gets
  // it along with the other fields and decides which problem to name.
  const actualMoneyAtIso = moneyAt.ok ? moneyAt.iso : null;
  const problem = validateCreditReturn({
    ...proofToCheck(draft),
    sourceChosen: Boolean(credit && payout),
    supplierId: credit?.supplier.id ?? null,
    branchId: payout?.branchId ?? null,
    amountMinor,
    actualMoneyAtIso,
  });
  // The validator's words come first. The other tests narrow the types for the code below, and
  // still refuse the write, with an empty text, if a fact is absent though the validator found no
  // problem.
  if (problem !== null || !credit || !payout || amountMinor === null) return { problem: problem ?? "" };
  const { supplier, currency } = credit;
  return {
    payload: {
      sourcePayoutId: payout.payoutId,
      supplierId: supplier.id,
      branchId: payout.branchId,
      currency,
      amountMinor,
      actualMoneyAt: actualMoneyAtIso,
      ...proofOf(draft),
    },
    rows: [
      { label: "Supplier", value: supplier.name },
      { label: "Method", value: moneyMethodLabel(draft.method) },
      { label: "Amount", value: formatMinorCurrency(amountMinor, currency) },
      proofRow(draft, movements),
    ],
  };
}
