import { useState } from "react";
import { sendPrepared } from "@/features/finance/kit/attempt/attempt-form";
import { useFinanceAttempt } from "@/features/finance/kit/attempt/use-finance-attempt";
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import type { PaymentReport } from "./payment-report";
import { duplicateCandidates, prepareResolution, type ResolutionDraft, type ResolutionPayload, startResolution } from "./payment-resolution";
import type { ReportTabProps } from "./report-tab-props";

export function useResolution({ context: { accountId, businessId }, report, host }: ReportTabProps, queue: readonly PaymentReport[]) {
  const { id: reportId, assignmentId } = report;
  const [draft, setDraft] = useState(() => startResolution(report));
  const form = useFinanceAttempt<ResolutionPayload>({ accountId, businessId, command: "payment-resolve", targetId: reportId });
  const write = (requestKey: string, payload: ResolutionPayload) =>
    requireBusinessApi(businessId).membershipPayments.resolve({ reportId, assignmentId, requestKey, ...payload });
  const candidates = duplicateCandidates(report, queue);
  return {
    draft,
    change: (change: Partial<ResolutionDraft>) => setDraft((held) => ({ ...held, ...change })),
    candidates,
    form,
    write,
    resolve: () => void sendPrepared(prepareResolution(draft, report, candidates), { form, write, host }),
  };
}
