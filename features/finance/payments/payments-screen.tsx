/*
 * Shows the open payment reports of one business as a filtered list, with follow-ups and, on
 * request, resolved reports below it, and opens a single report in a sheet. One hook supplies the
 * three queries, and the filter narrows only the rows on screen, while the sheet receives the
 * whole queue so that duplicates can be found outside the filter. Changes made in the sheet return
 * through the queue's amend, which alters the list this screen renders from.
 */
import { useState } from "react";
import type { FinanceSectionContext } from "@/features/finance/finance-section-context";
import { QueryPanel } from "@/features/finance/kit/records/query-panel";
import { RecordRows } from "@/features/finance/kit/records/record-rows";
import { useOpenRecord } from "@/features/finance/kit/records/use-open-record";
import { EmptyState } from "@/ui/blocks/state-panels";
import { WrapRow } from "@/ui/blocks/wrap-row";
import { Choices } from "@/ui/forms/choices";
import { OptionChip } from "@/ui/forms/option-chip";
import { DueFollowUps, ResolvedReports } from "./payment-panels";
import { describeReport, filterReports, type PaymentReport, REPORT_FILTERS, type ReportFilter } from "./payment-report";
import { ReportDetail } from "./report-detail";
import { usePaymentLists } from "./use-payment-lists";

type PaymentsScreenProps = {
  context: FinanceSectionContext;
  /** The payment report that the link into the tab named. */
  initialSelectedId?: string;
};

/** Payments that members have reported, until somebody confirms or closes them. */
export function PaymentsScreen({ context, initialSelectedId }: PaymentsScreenProps) {
  const { businessId } = context;
  const [filter, setFilter] = useState<ReportFilter>("all");
  const [showsResolved, setShowsResolved] = useState(false);
  const record = useOpenRecord<PaymentReport>(initialSelectedId);
  const { queue, followUps, resolved } = usePaymentLists(businessId, showsResolved);
  // The queue has no data until it has loaded; the empty array lets the filter and the rows work
  // meanwhile.
  const reports = filterReports(queue.data ?? [], filter);
  const open = queue.data && record.shown(reports);
  // What keeps all lists away is said once.
  const isSaid = ({ status }: { status: string }) => status !== "ready" && status === queue.status;
  // A lower panel is left out for its status only when that status equals the queue's and is not
  // "ready"; if the queue is ready and the follow-ups are not, their panel still appears. The
  // sheet is keyed by report id, so React mounts a new one for another report and neither the tab
  // nor a half-filled draft carries over.
  return (
    <>
      <WrapRow>
        <Choices name="Payment reports" options={REPORT_FILTERS} selected={filter} onSelect={setFilter} />
        <OptionChip role="checkbox" label="Resolved history" selected={showsResolved} onPress={() => setShowsResolved(!showsResolved)} />
      </WrapRow>
      <QueryPanel query={queue} what="payment reports" section="Finance">
        {() =>
          reports.length === 0 ? (
            <EmptyState title="No payment reports" detail={filter === "all" ? "The pending queue is empty." : "No reports match this filter."} />
          ) : null
        }
      </QueryPanel>
      <RecordRows
        records={reports}
        describe={(report) => ({ ...describeReport(report), onPress: () => record.open(report.id) })}
        below={
          <>
            {isSaid(followUps) ? null : <DueFollowUps followUps={followUps} />}
            {showsResolved && !isSaid(resolved) ? <ResolvedReports resolved={resolved} /> : null}
          </>
        }
      />
      {open ? (
        <ReportDetail
          key={open.id}
          context={context}
          report={open}
          queue={queue.data ?? []}
          amend={queue.amend}
          onClose={record.close}
          host={record.hostOf(open.id)}
        />
      ) : null}
    </>
  );
}
