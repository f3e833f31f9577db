/*
 * Keeps the note and next date for a report's follow-ups, loads its timeline and sends new
 * entries. Adding one prepares both fields together with the acknowledgement reference, and
 * sendPrepared receives the result with a write that supplies the report id and request key.
 */
import { useState } from "react";
import { sendPrepared } from "@/features/finance/kit/attempt/attempt-form";
import { useFinanceAttempt } from "@/features/finance/kit/attempt/use-finance-attempt";
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { useOnlineQuery } from "@/ui/loading/online-query";
import { type FollowUpPayload, prepareFollowUp } from "./payment-follow-up";
import type { ReportTabProps } from "./report-tab-props";

/**
 * The incoming host is renamed because the hook returns one of its own: a copy whose onChanged is
 * replaced. That replacement clears the note and leaves nextDate as it was entered.
 */
export function useFollowUps({ context: { accountId, businessId }, report, host: section }: ReportTabProps) {
  const reportId = report.id;
  const api = () => requireBusinessApi(businessId).membershipPaymentFollowUps;
  const [note, setNote] = useState("");
  const [nextDate, setNextDate] = useState("");
  const form = useFinanceAttempt<FollowUpPayload>({ accountId, businessId, command: "payment-followup", targetId: reportId });
  const timeline = useOnlineQuery(async () => (await api().timeline({ reportId })).events, [businessId, reportId]);
  const write = (requestKey: string, payload: FollowUpPayload) => api().add({ reportId, requestKey, ...payload });
  // The sheet stays open, for whoever looks at what was agreed before.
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
    add: () => sendPrepared(prepareFollowUp({ note, nextDate }, report.acknowledgementReference), { form, write }),
  };
}
