/*
 * Lists the adjustments, disputes and amount entries recorded on a bill as rows of one card.
 * QueryPanel takes the query state and hands the data to the function inside it, which shows a
 * note when all three lists are empty.
 */
import { statusLabel } from "@/features/finance/kit/money-words";
import { ListCard } from "@/features/finance/kit/records/list-card";
import { QueryPanel } from "@/features/finance/kit/records/query-panel";
import { RecordRow } from "@/features/finance/kit/records/record-row";
import type { SupplierBillHistory } from "@/features/finance/suppliers/supplier-records";
import type { OnlineQueryState } from "@/ui/loading/online-query";
import { formatDayOf } from "@/ui/text/display-dates";
import { formatMinorCurrency } from "@/ui/text/money-format";
import { Note } from "@/ui/text/note";

/** What was recorded about a bill since it came. */
export function BillHistory({ history }: { history: OnlineQueryState<SupplierBillHistory> }) {
  // Rows are grouped by kind and not merged by date, so a recent dispute stands below an old
  // adjustment. Within a kind they keep the order of the data. The ids need to be unique only
  // within their own list, since React compares keys per mapped array. A dispute without a
  // resolution reads "Open" in the pending tone; a resolved one shows its outcome in the neutral
  // tone.
  return (
    <QueryPanel query={history} what="bill history" section="Finance">
      {({ adjustments, disputes, amountEntries }) =>
        adjustments.length + disputes.length + amountEntries.length === 0 ? (
          <Note text="No events yet." />
        ) : (
          <ListCard>
            {adjustments.map(({ id, reason, recordedAt, outcome }) => (
              <RecordRow key={id} title="Adjustment" meta={`${reason} · ${formatDayOf(recordedAt)}`} status={statusLabel(outcome)} />
            ))}
            {disputes.map(({ id, reason, recordedAt, resolution, disputedAmountMinor, currency }) => (
              <RecordRow
                key={id}
                title="Dispute"
                meta={`${reason} · ${formatDayOf(recordedAt)}`}
                value={formatMinorCurrency(disputedAmountMinor, currency)}
                status={resolution ? statusLabel(resolution.outcome) : "Open"}
                statusTone={resolution ? "neutral" : "pending"}
              />
            ))}
            {amountEntries.map(({ id, recordedAt, amountMinor, currency }) => (
              <RecordRow key={id} title="Billed amount recorded" meta={formatDayOf(recordedAt)} value={formatMinorCurrency(amountMinor, currency)} />
            ))}
          </ListCard>
        )
      }
    </QueryPanel>
  );
}
