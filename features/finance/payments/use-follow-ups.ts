import { useState } from "react";
import { sendPrepared } from "@/features/finance/kit/attempt/attempt-form";
import { useFinanceAttempt } from "@/features/finance/kit/attempt/use-finance-attempt";
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { useSignalledQuery } from "@/ui/loading/use-signalled-query";
import { type FollowUpPayload, prepareFollowUp } from "./payment-follow-up";
import type { ReportTabProps } from "./report-tab-props";

export function useFollowUps({ context: { accountId, businessId }, report, signal, host: section }: ReportTabProps) {
  const reportId = report.id;
  const api = () => requireBusinessApi(businessId).membershipPaymentFollowUps;
  const [note, setNote] = useState("");
  const [nextDate, setNextDate] = useState("");
  const form = useFinanceAttempt<FollowUpPayload>({ accountId, businessId, command: "payment-followup", targetId: reportId });
  // The end of an attempt may have added a note.
  const timeline = useSignalledQuery(signal, async () => (await api().timeline({ reportId })).events, [
    businessId,
    reportId,
    form.attempt?.requestKey ?? "idle",
  ]);
  const write = (requestKey: string, payload: FollowUpPayload) => api().add({ reportId, requestKey, ...payload });
  // A note changes nothing that the section's lists show of the report.
  const host = { ...section, onChanged: () => setNote("") };
  return {
    note,
    setNote,
    nextDate,
    setNextDate,
    timeline,
    form,
    write,
    host,
    add: () => void sendPrepared(prepareFollowUp({ note, nextDate }, report.acknowledgementReference), { form, write, host }),
  };
}
