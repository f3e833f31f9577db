import type { ReactNode } from "react";
import { reportPendingDeniedCopy } from "@/data/outbox/kinds/cash-report";
import { TextPanel } from "@/features/frame/text-panel";
import { FailurePanel } from "@/features/front-desk/failure-panel";
import { notedMemberName } from "@/features/members/payments/noted-member-name";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { useLastKnown } from "@/ui/loading/last-known";
import { decidePreselectForm } from "./payment-report";
import { PaymentReportForm } from "./payment-report-form";
import type { PaymentAttempt } from "./payment-submission";
import { useNamedMember, useReportAtOpening, useReportResources, useReportRight } from "./use-payment-desk";

type ReportGateProps = {
  accountId: string;
  businessId: string;
  gymName: string;
  online: boolean;
  /** Whom the link names. */
  initialMemberId: string | null;
};

/**
 * Opens the form once three things are known, which are asked for side by side: the right to report, the gym's branches and clock, and
 * the member. Offline the form asks the phone's copy for the right when it queues a report. Whoever holds a report of unknown outcome
 * gets to it without the right as well: nobody else can settle it.
 */
export function ReportGate(props: ReportGateProps) {
  const { businessId, online } = props;
  const { answer: right, reload } = useReportRight(businessId, online);
  // What was typed outlives the right: the server refuses what may no longer be sent.
  const isOpen = useLastKnown((right.status === "ready" && right.data) || null, true);
  const resources = useReportResources(props);
  const named = useNamedMember(props);
  const held = useReportAtOpening(props);
  if ((!isOpen && right.status === "loading") || held.status === "loading") return <LoadingBlock what="payment access" />;
  if (!isOpen && right.status === "failed" && right.kind !== "forbidden")
    return <FailurePanel kind={right.kind} onRetry={reload} title="Record payment unavailable" />;
  const denial = isOpen ? null : <TextPanel title="Payment reporting unavailable" text={reportPendingDeniedCopy} />;
  const report = held.status === "ready" ? held.data : null;
  if (denial && !report) return denial;
  return (
    <>
      {online ? null : <TextPanel title="Offline" text={OFFLINE_COPY} />}
      <ReportForm {...props} resources={resources} named={named} held={report} denial={denial} />
    </>
  );
}

const OFFLINE_COPY =
  "No connection. The report is saved on this phone and sent when the phone is online. Cash stays pending until confirmed online in Payments.";

type ReportFormProps = ReportGateProps & {
  resources: ReturnType<typeof useReportResources>;
  named: ReturnType<typeof useNamedMember>;
  held: PaymentAttempt | null;
  denial: ReactNode;
};

function ReportForm({ resources: { answer, reload }, named, initialMemberId, ...facts }: ReportFormProps) {
  // What was typed outlives a read that is refused.
  const known = useLastKnown(answer.status === "ready" ? answer.data : null, true);
  if (!known && answer.status === "failed") return <FailurePanel kind={answer.kind} onRetry={reload} title="Record payment unavailable" />;
  if (!known) return <LoadingBlock what="branches and gym time" />;
  const form = { ...facts, ...known };
  if (initialMemberId === null) return <PaymentReportForm {...form} initialMember={null} />;

  const found = named.status === "ready" && named.data.ok ? named.data.data : null;
  const { showForm, showUnavailablePanel, initialMember } = decidePreselectForm({ status: named.status, member: found });
  if (!showForm) return <LoadingBlock what="selected member" />;
  const notice = showUnavailablePanel ? <TextPanel title="Selected member unavailable" text={unavailableCopy(notedMemberName(initialMemberId))} /> : null;
  return <PaymentReportForm {...form} initialMember={initialMember} notice={notice} />;
}

function unavailableCopy(name: string | null): string {
  return name
    ? `“${name}” could not be confirmed. Search for the member below instead.`
    : "The preselected member could not be loaded. Search for the member below instead.";
}
