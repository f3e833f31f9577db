/*
 * Reads the recorded actions of one payment report and lists them in a fixed order: the
 * resolution, a late-arrival correction, the confirmations, then the duplicates linked to it. The
 * query sits in a small hook of its own, and QueryPanel hands its result to the rows.
 */
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { statusLabel } from "@/features/finance/kit/money-words";
import { ListCard } from "@/features/finance/kit/records/list-card";
import { QueryPanel } from "@/features/finance/kit/records/query-panel";
import { RecordRow } from "@/features/finance/kit/records/record-row";
import { useOnlineQuery } from "@/ui/loading/online-query";
import { formatMinorCurrency } from "@/ui/text/money-format";
import { Note } from "@/ui/text/note";
import type { ReportTabProps } from "./report-tab-props";

/** What has become of a report so far; nothing of it is ever removed. */
export function History({ context: { businessId }, report }: ReportTabProps) {
  const history = useReportHistory(businessId, report.id);
  // Confirmations are numbered by their place in the answer, counted from one, so the first is
  // titled Confirmation 1. Their keys are the payment ids and not these numbers. Amounts are
  // formatted in the currency of the confirmation itself, not that of the report.
  return (
    <QueryPanel query={history} what="action history" section="Finance">
      {({ resolution, arrivalCorrection, confirmations, linkedDuplicates }) =>
        resolution || confirmations.length > 0 || linkedDuplicates.length > 0 ? (
          <ListCard>
            {resolution ? <RecordRow title="Resolution" meta={resolution.reason} status={statusLabel(resolution.outcome)} /> : null}
            {arrivalCorrection ? <RecordRow title="Late-arrival correction" meta={arrivalCorrection.reason} /> : null}
            {confirmations.map(({ paymentId, amountMinor, retainedAdvanceMinor, currency }, place) => (
              <RecordRow
                key={paymentId}
                title={`Confirmation ${place + 1}`}
                meta={`Retained ${formatMinorCurrency(retainedAdvanceMinor, currency)}`}
                value={formatMinorCurrency(amountMinor, currency)}
                status="Confirmed"
                statusTone="success"
              />
            ))}
            {linkedDuplicates.map(({ reportId, acknowledgementReference }) => (
              <RecordRow key={reportId} title="Linked duplicate" meta={acknowledgementReference} status="Duplicate" statusTone="neutral" />
            ))}
          </ListCard>
        ) : (
          <Note text="No confirmations or resolutions yet." />
        )
      }
    </QueryPanel>
  );
}

function useReportHistory(businessId: string, reportId: string) {
  // Both ids are dependencies because both go into the request: the business chooses the API
  // client, the report chooses whose history is read.
  return useOnlineQuery(() => requireBusinessApi(businessId).membershipPayments.history({ reportId }), [businessId, reportId]);
}
