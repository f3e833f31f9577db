import { reportPendingDeniedCopy } from "@/data/outbox/kinds/cash-report";
import { TextPanel } from "@/features/frame/text-panel";
import { FailurePanel } from "@/features/front-desk/failure-panel";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { canReportPendingPayments } from "./payment-report";
import { type ReportFacts, ReportResources } from "./report-resources";
import { useReportRights } from "./use-payment-desk";

/** Online the server says who may report. Offline the form asks the phone's copy when it queues a report. */
export function ReportGate({ online, ...facts }: ReportFacts & { online: boolean }) {
  if (online) return <OnlineReportGate {...facts} />;
  return (
    <>
      <TextPanel
        title="Offline"
        text="No connection. The report is saved on this phone and sent when the phone is online. Cash stays pending until confirmed online in Payments."
      />
      <ReportResources {...facts} online={false} />
    </>
  );
}

function OnlineReportGate(facts: ReportFacts) {
  const { businessId } = facts;
  const load = useReportRights(businessId);
  if (load.status !== "ready") return <LoadingBlock what="payment access" />;
  const outcome = load.data;
  if (!outcome.ok && outcome.kind !== "forbidden") return <FailurePanel kind={outcome.kind} onRetry={load.reload} title="Record payment unavailable" />;
  if (!outcome.ok || !canReportPendingPayments(outcome.data)) return <TextPanel title="Payment reporting unavailable" text={reportPendingDeniedCopy} />;
  return <ReportResources {...facts} online />;
}
