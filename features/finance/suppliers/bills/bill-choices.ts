import { tellApart } from "@/features/finance/kit/records/tell-apart";
import type { SupplierBill } from "@/features/finance/suppliers/supplier-records";
import type { SupplierSection } from "@/features/finance/suppliers/use-suppliers-section";
import { formatDay } from "@/ui/text/display-dates";
import { formatMinorCurrency } from "@/ui/text/money-format";

/**
 * The bills that money can go to, with what was paid on them. Each month's is told apart by its due day, and each branch's by its
 * name. Those that owe nothing stand last and take none.
 */
export function billChoices(bills: readonly SupplierBill[], nameOf: (bill: SupplierBill) => string, branchName: SupplierSection["branchName"]) {
  const describe = (bill: SupplierBill) => {
    const { currency, effectiveAmountMinor, paidAmountMinor, appliedAmountMinor, dueOn } = bill;
    const money = (minor: number) => formatMinorCurrency(minor, currency);
    const settledMinor = paidAmountMinor + appliedAmountMinor;
    const amount = effectiveAmountMinor === null ? "amount unknown" : money(effectiveAmountMinor);
    return [nameOf(bill), amount, settledMinor > 0 && `${money(settledMinor)} paid`, dueOn && `due ${formatDay(dueOn)}`].filter(Boolean).join(" · ");
  };
  const labelOf = tellApart(bills, describe, ({ branchId }) => branchName(branchId));
  const choices = bills.map((bill) => ({ value: bill.id, label: labelOf(bill), disabled: bill.outstandingAmountMinor === 0 }));
  return choices.sort((a, b) => Number(a.disabled) - Number(b.disabled));
}
