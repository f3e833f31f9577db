/*
 * Holds the draft of a supplier payout, the rule for changing it and the step that turns it into a
 * payload with descriptive rows. Preparation parses the amount, looks up the linked bill,
 * validates and then reads the money time; the first problem met ends it without a payload.
 * Nothing is sent from here, as the caller submits the result.
 */
import type { CurrencyCode } from "@/contracts/fields/currency-codes";
import type { CashMovement } from "@/features/finance/cash/cash-records";
import type { PreparedWrite } from "@/features/finance/kit/attempt/attempt-form";
import { joinMoneyTime } from "@/features/finance/kit/fields/money-time-fields";
import { parseRupeesToMinor } from "@/features/finance/kit/fields/parse-rupees";
import { moneyMethodLabel } from "@/features/finance/kit/money-words";
import { requireMoneyAt } from "@/features/finance/suppliers/money-at";
import type { Body, Supplier, SupplierApi, SupplierBill } from "@/features/finance/suppliers/supplier-records";
import { categoryLabel } from "@/features/finance/suppliers/supplier-tables";
import { validateSupplierPayout } from "@/features/finance/suppliers/supplier-validators";
import { changeMoney, type MoneyDraft, NEW_MONEY, proofOf, proofRow, proofToCheck } from "@/features/finance/suppliers/verified-money";
import { formatMinorCurrency } from "@/ui/text/money-format";

export type SupplierPayoutPayload = Body<SupplierApi["payouts"]["record"]>;

export type PayoutDraft = MoneyDraft & {
  /**
   * Empty until a supplier is chosen, which the validation is told as "not chosen"; the branch
   * works the same way.
   */
  supplierId: string;
  branchId: string;
  /** Null for an advance. */
  billId: string | null;
  /**
   * Kept as typed, and parsed to minor units when the payout is prepared.
   */
  amount: string;
};

export const NEW_PAYOUT: PayoutDraft = { ...NEW_MONEY, supplierId: "", branchId: "", billId: null, amount: "" };

/** Another supplier has other bills. */
export function changePayout(draft: PayoutDraft, change: Partial<PayoutDraft>): PayoutDraft {
  // The link is cleared in the old draft and the change is passed on whole, so a bill given
  // together with a supplier is not dropped at this step. The test is whether a supplier is
  // present in the change, so choosing the same one again clears the link too.
  return changeMoney({ ...draft, ...(change.supplierId !== undefined && { billId: null }) }, change);
}

type PayoutFacts = {
  suppliers: readonly Pick<Supplier, "id" | "name">[];
  bills: readonly Pick<SupplierBill, "id" | "supplier" | "category">[];
  /** Of the chosen drawer; null while they are not read. */
  movements: readonly CashMovement[] | null;
  /**
   * Used for parsing the amount, for the payload and for the amount shown, so the three agree.
   */
  currency: string;
};

export function preparePayout(draft: PayoutDraft, { suppliers, bills, movements, currency }: PayoutFacts): PreparedWrite<SupplierPayoutPayload> {
  const { supplierId, branchId, billId, method } = draft;
  const amountMinor = parseRupeesToMinor(draft.amount, currency);
  // The bill has to match on supplier as well as id. If the draft links bill "b7" of supplier "s1"
  // but names "s2", nothing is found and the payout stops below, whereas a null link passes as an
  // advance.
  const bill = bills.find(({ id, supplier }) => id === billId && supplier.id === supplierId);
  if (billId !== null && !bill) return { problem: "That bill is not listed for this supplier — refresh." };
  const proof = proofToCheck(draft);
  const problem = validateSupplierPayout({ ...proof, supplierChosen: supplierId !== "", branchChosen: branchId !== "", amountMinor });
  if (problem !== null || amountMinor === null) return { problem: problem ?? "" };
  // Comes after the validation, so a problem found there is named before one with the date or
  // time.
  const moneyAt = requireMoneyAt(joinMoneyTime(draft.dateText, draft.timeText), "money date and time");
  if (moneyAt.error !== null) return { problem: moneyAt.error };
  // A supplier who is not in the list is shown by id and does not stop the payout. The bill row
  // appears just when a bill is linked.
  return {
    payload: { supplierId, billId, branchId, currency: currency as CurrencyCode, amountMinor, actualMoneyAt: moneyAt.iso, ...proofOf(draft) },
    rows: [
      { label: "Supplier", value: suppliers.find(({ id }) => id === supplierId)?.name ?? supplierId },
      ...(bill ? [{ label: "Bill", value: categoryLabel(bill.category) }] : []),
      { label: "Method", value: method === "cash" ? method : moneyMethodLabel(method) },
      { label: "Amount", value: formatMinorCurrency(amountMinor, currency) },
      proofRow(draft, movements),
    ],
  };
}
