/*
 * Lists the payouts made to suppliers and offers a sheet for recording one. The payout's draft is
 * created in the tab, and its state decides what stands above the list: a held attempt first, else
 * the button and sheet for those with the right, else nothing. The list sits in a panel of its own
 * beneath, whichever of these is drawn.
 */
import { HeldAttempt } from "@/features/finance/kit/attempt/attempt-form";
import { moneyMethodLabel } from "@/features/finance/kit/money-words";
import { FinanceSheet } from "@/features/finance/kit/records/finance-sheet";
import { QueryPanel } from "@/features/finance/kit/records/query-panel";
import { RecordRows } from "@/features/finance/kit/records/record-rows";
import type { SupplierPayout } from "@/features/finance/suppliers/supplier-records";
import { usePayouts } from "@/features/finance/suppliers/use-supplier-lists";
import type { SupplierTabProps } from "@/features/finance/suppliers/use-suppliers-section";
import { ActionButton } from "@/ui/blocks/action-button";
import { formatDayOf } from "@/ui/text/display-dates";
import { formatMinorCurrency } from "@/ui/text/money-format";
import { Note } from "@/ui/text/note";
import { PayoutForm } from "./payout-form";
import { RECORD_PAYOUT, usePayout } from "./use-payout";

/** Money that went to suppliers. */
export function PayoutsTab(props: SupplierTabProps) {
  const { section, permissions } = props;
  const payouts = usePayouts(section.context.businessId);
  // Called whatever the permissions are, because React needs the same hooks on each render; the
  // right governs only what is drawn.
  const entry = usePayout(props);
  // The held attempt is tested before the permission, so it stays visible even to someone without
  // the right to verify payouts.
  return (
    <>
      {entry.isHeldOutside ? (
        <HeldAttempt action="Record payout" {...entry.frame} />
      ) : permissions.canVerifyPayout ? (
        <>
          <ActionButton label="Record a verified payout" onPress={() => section.open(RECORD_PAYOUT)} />
          <FinanceSheet title="Record a verified supplier payout" visible={section.openSheet === RECORD_PAYOUT} onClose={section.close}>
            <PayoutForm entry={entry} />
          </FinanceSheet>
        </>
      ) : null}
      <QueryPanel query={payouts} what="supplier payouts" section="Finance">
        {(rows) => <PayoutList payouts={rows} />}
      </QueryPanel>
    </>
  );
}

function PayoutList({ payouts }: { payouts: readonly SupplierPayout[] }) {
  if (payouts.length === 0) {
    return <Note text="No verified payouts yet." />;
  }
  // The rows need an `id`, which the payout's own id supplies.
  return <RecordRows records={payouts.map((payout) => ({ ...payout, id: payout.payoutId }))} describe={describePayout} />;
}

function describePayout(payout: SupplierPayout) {
  // A payout of 80000 minor units with 30000 of credit remaining shows 80000 as its value and
  // 30000 as credit, in the info tone. With nothing remaining the status still names the zero
  // amount, in the neutral tone. A payout without a bill reads as a supplier advance.
  const { supplier, method, actualMoneyAt, billId, amountMinor, currency, remainingCreditMinor } = payout;
  // The money time can be absent, and words then take the place of the day.
  const day = actualMoneyAt ? formatDayOf(actualMoneyAt) : "date not reported";
  return {
    title: supplier.name,
    meta: `${moneyMethodLabel(method)} · ${day} · ${billId ? "linked bill" : "supplier advance"}`,
    value: formatMinorCurrency(amountMinor, currency),
    status: `${formatMinorCurrency(remainingCreditMinor, currency)} credit`,
    statusTone: remainingCreditMinor > 0 ? ("info" as const) : ("neutral" as const),
  };
}
