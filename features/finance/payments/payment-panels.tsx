/*
 * Draws two read-only lists for the payments screen, each from a query that it is given as a prop
 * and does not start itself. QueryPanel passes the loaded reports to a function that turns them
 * into rows. The lists differ when they are empty: without due follow-ups nothing is drawn,
 * whereas the resolved reports show an empty state.
 */
import { statusLabel } from "@/features/finance/kit/money-words";
import { ListCard, PanelRows } from "@/features/finance/kit/records/list-card";
import { QueryPanel } from "@/features/finance/kit/records/query-panel";
import { RecordRow } from "@/features/finance/kit/records/record-row";
import { Panel } from "@/ui/blocks/panel";
import { EmptyState } from "@/ui/blocks/state-panels";
import { formatDay, formatDayOf } from "@/ui/text/display-dates";
import { formatMinorCurrency } from "@/ui/text/money-format";
import type { PaymentLists } from "./use-payment-lists";

export function DueFollowUps({ followUps }: Pick<PaymentLists, "followUps">) {
  return (
    <QueryPanel query={followUps} what="follow-up queue" section="Finance">
      {(reports) => {
        // The queue may also hold reports whose date has not come. Whether one is due is read from
        // its followUpDue flag and not worked out from the date, and the number in the title
        // counts the due ones alone.
        const due = reports.filter(({ followUpDue }) => followUpDue);
        if (due.length === 0) return null;
        return (
          <Panel
            title={`Follow-ups due (${due.length})`}
            info="Follow-ups are notes and dates on unresolved reports. They never change an amount or verify a payment."
          >
            <PanelRows>
              {due.map(({ id, memberName, acknowledgementReference, nextFollowUpOn, followUpCount, remainingAmountMinor, currency }) => (
                <RecordRow
                  key={id}
                  title={memberName}
                  meta={[acknowledgementReference, formatDay(nextFollowUpOn), `${followUpCount} ${followUpCount === 1 ? "note" : "notes"}`].join(" · ")}
                  value={formatMinorCurrency(remainingAmountMinor, currency)}
                  status="Due"
                  statusTone="warning"
                />
              ))}
            </PanelRows>
          </Panel>
        );
      }}
    </QueryPanel>
  );
}

/**
 * Shows the outcome and the day it was recorded, without an amount.
 */
export function ResolvedReports({ resolved }: Pick<PaymentLists, "resolved">) {
  return (
    <QueryPanel query={resolved} what="resolved reports" section="Finance">
      {(reports) =>
        reports.length === 0 ? (
          <EmptyState title="No resolved reports" detail="Nothing resolved as not-paid or duplicate yet." />
        ) : (
          <ListCard>
            {reports.map(({ reportId, acknowledgementReference, memberName, recordedAt, outcome }) => (
              <RecordRow key={reportId} title={acknowledgementReference} meta={`${memberName} · ${formatDayOf(recordedAt)}`} status={statusLabel(outcome)} />
            ))}
          </ListCard>
        )
      }
    </QueryPanel>
  );
}
