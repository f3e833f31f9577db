/*
 * Lists the supplier bills and, for those with permission, offers a sheet to record a new one. The
 * section keeps which sheet is open as a single value: RECORD_BILL for the form, or a bill's id
 * after its row is pressed. Opening one therefore replaces the other.
 */
import { statusLabel, statusTone } from "@/features/finance/kit/money-words";
import { FinanceSheet } from "@/features/finance/kit/records/finance-sheet";
import { RecordRows } from "@/features/finance/kit/records/record-rows";
import type { SupplierBill } from "@/features/finance/suppliers/supplier-records";
import { categoryLabel } from "@/features/finance/suppliers/supplier-tables";
import type { SupplierTabProps } from "@/features/finance/suppliers/use-suppliers-section";
import { ActionButton } from "@/ui/blocks/action-button";
import { EmptyState } from "@/ui/blocks/state-panels";
import { formatDay } from "@/ui/text/display-dates";
import { formatMinorCurrency } from "@/ui/text/money-format";
import { BillRecordForm } from "./bill-record-form";
import { RECORD_BILL } from "./use-bill-record";

export function BillsTab({ section, bills, suppliers, permissions }: SupplierTabProps) {
  return (
    <>
      {permissions.canRecordBill ? (
        <>
          <ActionButton label="Record a supplier bill" onPress={() => section.open(RECORD_BILL)} />
          <FinanceSheet title="Record a supplier bill" visible={section.openSheet === RECORD_BILL} onClose={section.close}>
            <BillRecordForm section={section} suppliers={suppliers} />
          </FinanceSheet>
        </>
      ) : null}
      {bills.length === 0 ? (
        <EmptyState title="No supplier bills" detail="Nothing recorded yet." />
      ) : (
        <RecordRows records={bills} describe={(bill) => ({ ...describeBill(bill), onPress: () => section.open(bill.id) })} />
      )}
    </>
  );
}

/**
 * The value is what is still owed, not the full amount of the bill. A settled bill shows a
 * formatted zero, and only null reads as unknown. When nothing is disputed, the comparison gives
 * false and the filter drops it, so no stray separator is left behind.
 */
function describeBill({ supplier, category, dueOn, disputedOpenAmountMinor, outstandingAmountMinor, currency, status }: SupplierBill) {
  return {
    title: supplier.name,
    meta: [billMeta({ category, dueOn }), disputedOpenAmountMinor > 0 && "disputed"].filter(Boolean).join(" · "),
    value: outstandingAmountMinor === null ? "Amount unknown" : `${formatMinorCurrency(outstandingAmountMinor, currency)} due`,
    status: statusLabel(status),
    statusTone: statusTone(status),
  };
}

/**
 * Also names the bill in its detail sheet, so a change here shows in both places. Without a due
 * day just the category is left.
 */
export function billMeta({ category, dueOn }: Pick<SupplierBill, "category" | "dueOn">): string {
  return dueOn ? `${categoryLabel(category)} · due ${formatDay(dueOn)}` : categoryLabel(category);
}
