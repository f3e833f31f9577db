import type { SupplierBill } from "@/features/finance/suppliers/supplier-records";
import { categoryLabel } from "@/features/finance/suppliers/supplier-tables";
import { formatDay } from "@/ui/text/display-dates";
import { formatMinorCurrency } from "@/ui/text/money-format";

type ChosenBill = Pick<SupplierBill, "id" | "category" | "currency" | "effectiveAmountMinor" | "outstandingAmountMinor" | "dueOn">;

/** A bill among those that money can go to. Each month's is told apart by its due day, and one that owes nothing takes none. */
export function billChoice({ id, category, currency, effectiveAmountMinor, outstandingAmountMinor, dueOn }: ChosenBill) {
  const amount = effectiveAmountMinor === null ? "amount unknown" : formatMinorCurrency(effectiveAmountMinor, currency);
  const label = `${categoryLabel(category)} · ${amount}`;
  return { value: id, label: dueOn ? `${label} · due ${formatDay(dueOn)}` : label, disabled: outstandingAmountMinor === 0 };
}
