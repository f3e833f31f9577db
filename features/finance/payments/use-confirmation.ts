import { useState } from "react";
import { sendPrepared } from "@/features/finance/kit/attempt/attempt-form";
import { useFinanceAttempt } from "@/features/finance/kit/attempt/use-finance-attempt";
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { useSignalledQuery } from "@/ui/loading/use-signalled-query";
import { type ConfirmationDraft, type ConfirmationPayload, openAllocations, prepareConfirmation, startConfirmation } from "./payment-confirmation";
import type { ReportTabProps } from "./report-tab-props";

export function useConfirmation({ context: { accountId, businessId }, report, signal, host }: ReportTabProps) {
  const reportId = report.id;
  const api = () => requireBusinessApi(businessId).membershipPayments;
  const invoices = useSignalledQuery(signal, async () => (await api().eligibleInvoices({ reportId })).invoices, [businessId, reportId]);
  const endpoints = useSignalledQuery(signal, async () => (await api().endpoints.available({ reportId })).endpoints, [businessId, reportId]);
  const [draft, setDraft] = useState(() => startConfirmation(report));
  const form = useFinanceAttempt<ConfirmationPayload>({ accountId, businessId, command: "payment-confirm", targetId: reportId });
  const write = (requestKey: string, payload: ConfirmationPayload) => api().confirm({ reportId, requestKey, actualMoneyAt: null, ...payload });
  const lists = { invoices: invoices.data, endpoints: endpoints.data };
  return {
    invoices,
    endpoints,
    draft,
    change: (change: Partial<ConfirmationDraft>) => setDraft((held) => ({ ...held, ...change })),
    allocations: openAllocations(draft, lists),
    form,
    write,
    confirm: () => void sendPrepared(prepareConfirmation(draft, report, lists), { form, write, host }),
  };
}

export type Confirmation = ReturnType<typeof useConfirmation>;
