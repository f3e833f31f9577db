import type { SupplierBill } from "@/features/finance/suppliers/supplier-records";
import { formatDay } from "@/ui/text/display-dates";
import { formatMinorCurrency } from "@/ui/text/money-format";

/** The bills that money can go to: each month's is told apart by its due day. Those that owe nothing stand last and take none. */
export function billChoices(bills: readonly SupplierBill[], nameOf: (bill: SupplierBill) => string) {
  const choices = bills.map((bill) => {
    const { id, currency, effectiveAmountMinor, outstandingAmountMinor, dueOn } = bill;
    const amount = effectiveAmountMinor === null ? "amount unknown" : formatMinorCurrency(effectiveAmountMinor, currency);
    const label = [nameOf(bill), amount, dueOn && `due ${formatDay(dueOn)}`].filter(Boolean).join(" · ");
    return { value: id, label, disabled: outstandingAmountMinor === 0 };
  });
  return choices.sort((a, b) => Number(a.disabled) - Number(b.disabled));
}
