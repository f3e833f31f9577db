/*
 * Holds the state of issuing an invoice, from the chosen member to the sent request. The member's
 * id loads the periods, the register takes out those already billed, and reviewIssue turns the
 * choice into a review that confirm sends unchanged. Going back, changing the member or starting
 * anew drops that review, so changed input has to be reviewed again.
 */
import { useState } from "react";
import type { FinanceSectionContext } from "@/features/finance/finance-section-context";
import { type FormHost, type PreparedWrite, sendPrepared } from "@/features/finance/kit/attempt/attempt-form";
import { useFinanceAttempt } from "@/features/finance/kit/attempt/use-finance-attempt";
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { useMemberFinder } from "@/features/finance/kit/fields/use-member-finder";
import { useOnlineQuery } from "@/ui/loading/online-query";
import { type Invoice, type IssuePayload, prepareIssue, uninvoicedPeriods } from "./invoice";

export type InvoiceIssuing = {
  context: FinanceSectionContext;
  /** All invoices, whatever the section's filter shows. */
  register: readonly Invoice[];
  host: FormHost;
};

/** What was reviewed and is sent as it stands. */
type Review = Exclude<PreparedWrite<IssuePayload>, { problem: string }>;

export function useInvoiceIssue({ context: { accountId, businessId }, register }: InvoiceIssuing) {
  const finder = useMemberFinder(businessId);
  const memberId = finder.chosen?.id;
  const [periodId, setPeriodId] = useState<string | null>(null);
  const [endedReason, setEndedReason] = useState("");
  const [reviewed, setReview] = useState<Review | null>(null);
  // It would be sent for its own member while somebody else is typed.
  const review = finder.chosen && reviewed;
  // Without a member this answers with an empty list and sends no request.
  const periods = useOnlineQuery(
    async () => (memberId ? (await requireBusinessApi(businessId).membershipPeriods.list({ memberId })).periods : []),
    [businessId, memberId],
  );
  // No invoice id exists yet, so the target is a fixed word: all issuing by this account in this
  // business shares one attempt, whichever member it is for.
  const form = useFinanceAttempt<IssuePayload>({ accountId, businessId, command: "invoice-issue", targetId: "new" });
  const write = (requestKey: string, payload: IssuePayload) => requireBusinessApi(businessId).membershipInvoices.issue({ requestKey, ...payload });
  const open = uninvoicedPeriods(periods.data ?? [], register);
  // Looked up at each render: once the register holds an invoice for the chosen period, this
  // becomes undefined and prepareIssue asks for a period.
  const period = open.find(({ id }) => id === periodId);
  return {
    finder,
    periods,
    open,
    period,
    setPeriodId,
    endedReason,
    setEndedReason,
    review,
    /** For another member. */
    startAnew: () => {
      setPeriodId(null);
      setReview(null);
    },
    backToPeriods: () => setReview(null),
    reviewIssue: () => {
      const prepared = prepareIssue({ period, endedReason, memberLabel: finder.chosen?.label });
      if ("problem" in prepared) return form.setValidation(prepared.problem);
      // What an earlier issue was refused for says nothing about this one.
      form.startNew();
      setReview(prepared);
    },
    form: {
      ...form,
      // Wrapped so that a new start from the form also drops the review, which the attempt knows
      // nothing of.
      startNew: () => {
        form.startNew();
        setReview(null);
      },
    },
    write,
    confirm: () => review && sendPrepared(review, { form, write }),
  };
}
