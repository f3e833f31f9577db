/*
 * Holds the draft and the requests behind confirming a payment report. It loads the invoices and
 * endpoints available for the report, derives the open allocations from draft and lists, and on
 * confirm hands the prepared payload with write to sendPrepared. After a successful first-time
 * answer, write amends the shared list of open reports, so the rest of the section follows without
 * reading the queue again.
 */
import { useState } from "react";
import { sendPrepared } from "@/features/finance/kit/attempt/attempt-form";
import { useFinanceAttempt } from "@/features/finance/kit/attempt/use-finance-attempt";
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { useHeld } from "@/ui/forms/use-held";
import { useOnlineQuery } from "@/ui/loading/online-query";
import { type ConfirmationDraft, type ConfirmationPayload, openAllocations, prepareConfirmation, startConfirmation } from "./payment-confirmation";
import { withoutPortion } from "./payment-report";
import type { ReportTabProps } from "./report-tab-props";

export function useConfirmation({ context: { accountId, businessId }, report, amend }: ReportTabProps) {
  const reportId = report.id;
  // A function rather than a value, so requireBusinessApi runs when a request is made and not
  // while rendering.
  const api = () => requireBusinessApi(businessId).membershipPayments;
  const invoices = useOnlineQuery(async () => (await api().eligibleInvoices({ reportId })).invoices, [businessId, reportId]);
  const endpoints = useOnlineQuery(async () => (await api().endpoints.available({ reportId })).endpoints, [businessId, reportId]);
  // Untouched, it follows the report. From the first entry on no amount changes by itself.
  const [entered, setEntered] = useState<ConfirmationDraft | null>(null);
  const draft = entered ?? startConfirmation(report);
  const form = useFinanceAttempt<ConfirmationPayload>({ accountId, businessId, command: "payment-confirm", targetId: reportId });
  // The portion applied to the list is the one the server returned, not the one in the draft. A
  // replayed answer leaves the list alone, since applying the same portion again would count it
  // twice.
  const write = async (requestKey: string, payload: ConfirmationPayload) => {
    const { reportedPortionMinor, replayed } = await api().confirm({ reportId, requestKey, actualMoneyAt: null, ...payload });
    // The list may know of an earlier try.
    if (!replayed) amend((reports) => withoutPortion(reports, report, reportedPortionMinor));
  };
  const lists = { invoices: invoices.data, endpoints: endpoints.data };
  // Held once something has been entered and the form is not beginning anew; its remaining amount
  // becomes the "begun" figure that confirm passes beside the newest one.
  const begunOn = useHeld(report, entered !== null && !form.beginsAnew);
  return {
    invoices,
    endpoints,
    draft,
    // The first change is merged into the draft on display, so the other default values are kept.
    // Using the updater's held value lets several changes in one batch build on each other.
    change: (change: Partial<ConfirmationDraft>) => setEntered((held) => ({ ...(held ?? draft), ...change })),
    allocations: openAllocations(draft, lists),
    form,
    write,
    confirm: () => {
      // Makes an untouched default draft an entered one, so a report that changes during the send
      // no longer changes the amounts.
      setEntered(draft);
      // Reads the queue afresh and gives undefined when the report is no longer in it.
      const read = async () => (await api().queue()).reports.find(({ id }) => id === reportId)?.remainingAmountMinor;
      const remainder = { id: reportId, begun: begunOn.remainingAmountMinor, newest: report.remainingAmountMinor, read };
      sendPrepared(prepareConfirmation(draft, report, lists), { form, write }, remainder);
    },
  };
}

export type Confirmation = ReturnType<typeof useConfirmation>;
