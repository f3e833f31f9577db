import type { ApiClient } from "@/api/staff-api";
import type { CurrencyCode } from "@/contracts/fields/currency-codes";
import type { PreparedWrite } from "@/features/finance/kit/attempt/attempt-form";
import { joinMoneyTime } from "@/features/finance/kit/fields/money-time-fields";
import { parseRupeesToMinor } from "@/features/finance/kit/fields/parse-rupees";
import { moneyMethodLabel } from "@/features/finance/kit/money-words";
import { requireMoneyAt } from "@/features/finance/suppliers/money-at";
import type { Body, Supplier, SupplierApi, SupplierBill } from "@/features/finance/suppliers/supplier-records";
import { categoryLabel } from "@/features/finance/suppliers/supplier-tables";
import { validateSupplierPayout } from "@/features/finance/suppliers/supplier-validators";
import { type MoneyDraft, NEW_MONEY, proofOf, proofRow, proofToCheck } from "@/features/finance/suppliers/verified-money";
import { formatMinorCurrency } from "@/ui/text/money-format";

type CashSession = Awaited<ReturnType<ApiClient["cashSessions"]["list"]>>["sessions"][number];
export type CashMovement = Awaited<ReturnType<ApiClient["cashSessions"]["detail"]>>["movements"][number];

export type SupplierPayoutPayload = Body<SupplierApi["payouts"]["record"]>;

export type PayoutDraft = MoneyDraft & {
  supplierId: string;
  branchId: string;
  /** Null for an advance. */
  billId: string | null;
  amount: string;
  cashSessionId: string | null;
};

export const NEW_PAYOUT: PayoutDraft = { ...NEW_MONEY, supplierId: "", branchId: "", billId: null, amount: "", cashSessionId: null };

/** Only these two choices clear others. */
export function changePayout(draft: PayoutDraft, change: Partial<PayoutDraft>): PayoutDraft {
  const cleared = { ...(change.supplierId !== undefined && { billId: null }), ...(change.cashSessionId !== undefined && { cashMovementId: "" }) };
  return { ...draft, ...cleared, ...change };
}

export function drawersToPayFrom(sessions: readonly CashSession[], branchId: string): CashSession[] {
  return sessions.filter(({ state, branch }) => state === "open" && (branchId === "" || branch.id === branchId));
}

/** Cash on its way to the bank pays nobody. */
export function movementsToLink(movements: readonly CashMovement[]): CashMovement[] {
  return movements.filter(({ direction, kind }) => direction === "outflow" && (kind === "manual_outflow" || kind === "expense"));
}

type PayoutFacts = {
  suppliers: readonly Pick<Supplier, "id" | "name">[];
  bills: readonly Pick<SupplierBill, "id" | "supplier" | "category">[];
  /** Of the chosen drawer; null while they are not read. */
  movements: readonly CashMovement[] | null;
  currency: string;
};

export function preparePayout(draft: PayoutDraft, { suppliers, bills, movements, currency }: PayoutFacts): PreparedWrite<SupplierPayoutPayload> {
  const { supplierId, branchId, billId, method } = draft;
  const amountMinor = parseRupeesToMinor(draft.amount, currency);
  const bill = bills.find(({ id, supplier }) => id === billId && supplier.id === supplierId);
  if (billId !== null && !bill) return { problem: "That bill is not listed for this supplier — refresh." };
  const proof = proofToCheck(draft);
  const problem = validateSupplierPayout({ ...proof, supplierChosen: supplierId !== "", branchChosen: branchId !== "", amountMinor });
  if (problem !== null || amountMinor === null) return { problem: problem ?? "" };
  const moneyAt = requireMoneyAt(joinMoneyTime(draft.dateText, draft.timeText), "money date and time");
  if (moneyAt.error !== null) return { problem: moneyAt.error };
  const movement = method === "cash" ? movements?.find(({ id }) => id === draft.cashMovementId) : undefined;
  return {
    payload: { supplierId, billId, branchId, currency: currency as CurrencyCode, amountMinor, actualMoneyAt: moneyAt.iso, ...proofOf(draft) },
    rows: [
      { label: "Supplier", value: suppliers.find(({ id }) => id === supplierId)?.name ?? supplierId },
      ...(bill ? [{ label: "Bill", value: categoryLabel(bill.category) }] : []),
      { label: "Method", value: method === "cash" ? method : moneyMethodLabel(method) },
      { label: "Amount", value: formatMinorCurrency(amountMinor, currency) },
      movement ? { label: "Cash movement", value: `${movement.kind} · ${formatMinorCurrency(movement.amountMinor, movement.currency)}` } : proofRow(draft),
    ],
  };
}
