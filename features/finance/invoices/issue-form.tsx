/*
 * Draws the issuing of an invoice in three steps: find a member, choose a period without an
 * invoice, then look at the frozen review and confirm it. State and sending sit in
 * useInvoiceIssue, and what is drawn follows from its finder, open periods and review. Searching
 * or choosing in the finder starts over, which drops the chosen period and the review.
 */
import { AttemptForm } from "@/features/finance/kit/attempt/attempt-form";
import { SendButton } from "@/features/finance/kit/attempt/send-button";
import { FinanceField } from "@/features/finance/kit/fields/finance-field";
import { MemberFinder } from "@/features/finance/kit/fields/member-finder";
import { QueryPanel } from "@/features/finance/kit/records/query-panel";
import { ReviewCard } from "@/features/finance/kit/records/review-card";
import { ActionButton } from "@/ui/blocks/action-button";
import { Choices } from "@/ui/forms/choices";
import { Note } from "@/ui/text/note";
import { periodLabel } from "./invoice";
import { type InvoiceIssuing, useInvoiceIssue } from "./use-invoice-issue";

/** Bills a membership period that has no invoice yet, after a look at what will be sent. */
export function IssueForm(props: InvoiceIssuing) {
  const issue = useInvoiceIssue(props);
  const { finder, review, startAnew, backToPeriods, reviewIssue, form, write, confirm } = issue;
  // These belong to the review and are left out while form.failure stands, so a refused issue
  // cannot be confirmed again until the failure is cleared.
  const buttons = (
    <>
      <ActionButton label="Confirm issue" onPress={confirm} />
      <ActionButton variant="quiet" label="Back to periods" onPress={backToPeriods} />
    </>
  );
  // The review button needs a chosen member and at least one open period. That no period was
  // picked is caught later, by prepareIssue, which answers with a problem.
  return (
    <AttemptForm
      action="Issue invoice"
      form={form}
      write={write}
      host={props.host}
      button={review ? !form.failure && buttons : finder.chosen && issue.open.length > 0 && <SendButton label="Review issue" onPress={reviewIssue} />}
    >
      <MemberFinder finder={finder} onSearch={startAnew} onChoose={startAnew} />
      {review ? <ReviewCard intro="This sends the frozen issue below." rows={review.rows} /> : finder.chosen ? <Periods issue={issue} /> : null}
    </AttemptForm>
  );
}

/**
 * The reason field follows the status of the chosen period. Its text lives in the hook and
 * outlasts a switch to another period; prepareIssue leaves it out where it does not apply.
 */
function Periods({ issue: { periods, open, period, setPeriodId, endedReason, setEndedReason } }: { issue: ReturnType<typeof useInvoiceIssue> }) {
  return (
    <QueryPanel query={periods} what="member periods" section="Finance">
      {() =>
        open.length === 0 ? (
          <Note text="Every period for this member already has an invoice." />
        ) : (
          <>
            <Choices
              ground="panel"
              name="Membership period"
              options={open.map((one) => ({ value: one.id, label: periodLabel(one) }))}
              selected={period?.id}
              onSelect={setPeriodId}
            />
            {period?.status === "ended" ? (
              <FinanceField label="Ended-period reason (required for an ended period)" maxLength={1000} value={endedReason} onChangeText={setEndedReason} />
            ) : null}
          </>
        )
      }
    </QueryPanel>
  );
}
