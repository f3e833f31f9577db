/*
 * Holds the draft for closing one report and sends it. Before the first entry the draft is derived
 * from the report on each render, and from then on it comes from state. Resolving prepares the
 * draft against the held report and the current candidates, then passes the result to
 * sendPrepared; once the server has accepted, the report is taken out of the open list.
 */
import { useState } from "react";
import { sendPrepared } from "@/features/finance/kit/attempt/attempt-form";
import { useFinanceAttempt } from "@/features/finance/kit/attempt/use-finance-attempt";
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { useHeld } from "@/ui/forms/use-held";
import type { PaymentReport } from "./payment-report";
import { duplicateCandidates, prepareResolution, type ResolutionDraft, type ResolutionPayload, startResolution } from "./payment-resolution";
import type { ReportTabProps } from "./report-tab-props";

export function useResolution({ context: { accountId, businessId }, report, amend }: ReportTabProps, queue: readonly PaymentReport[]) {
  const reportId = report.id;
  const [entered, setEntered] = useState<ResolutionDraft | null>(null);
  const draft = entered ?? startResolution(report);
  const form = useFinanceAttempt<ResolutionPayload>({ accountId, businessId, command: "payment-resolve", targetId: reportId });
  // Whoever works under another assignment since the first entry hears of it.
  const begunOn = useHeld(report, entered !== null && !form.beginsAnew);
  // The list is amended only after the awaited call succeeds, so a rejected one leaves the report
  // in place. Removing by id gives the same list when repeated, which is why no replay check is
  // needed here.
  const write = async (requestKey: string, payload: ResolutionPayload) => {
    await requireBusinessApi(businessId).membershipPayments.resolve({ reportId, requestKey, ...payload });
    amend((reports) => reports.filter(({ id }) => id !== reportId));
  };
  const candidates = duplicateCandidates(report, queue);
  return {
    draft,
    change: (change: Partial<ResolutionDraft>) => setEntered((held) => ({ ...(held ?? draft), ...change })),
    candidates,
    form,
    write,
    // Permissions and assignmentId come from begunOn, so the payload names the assignment of the
    // held report rather than a newer one.
    resolve: () => sendPrepared(prepareResolution(draft, begunOn, candidates), { form, write }),
  };
}
