import { useReducer, useState } from "react";
import { hasConnection } from "@/api/has-connection";
import type { Scope } from "@/data/local/scopes/scope-store";
import { isLocalOptimisticId } from "@/data/outbox/local-rows";
import { useSave } from "@/data/saves/use-save";
import { memberIdOnServer } from "@/features/front-desk/check-in/member-id-on-server";
import { isServerInDoubt } from "@/platform/network/silent-connection";
import { formatAmountMinor } from "@/ui/forms/payment-amount";
import { paymentMethodLabel } from "@/ui/text/payment-methods";
import { paymentAttemptStore } from "./payment-attempt-store";
import { newPaymentRequestKey, type PaymentReportInput } from "./payment-report";
import {
  canStartFirstSubmit,
  type PaymentAttempt,
  type PaymentAttemptSummary,
  type PaymentSubmissionState,
  paymentSubmissionReducer,
  startPaymentAttempt,
  startPaymentSubmission,
} from "./payment-submission";
import { paymentFailureText, type ReportAnswer, sendPaymentReport } from "./send-payment-report";

/** What stands on the screen: the last report's end, the report that may have been saved, or the form. */
type PaymentView =
  | { kind: "recorded"; answer: ReportAnswer }
  | { kind: "queued"; sent: PaymentAttempt }
  | { kind: "confirm-retry"; attempt: PaymentAttempt }
  | { kind: "form"; sending: PaymentAttemptSummary | null };

type Ended = Extract<PaymentView, { kind: "recorded" | "queued" }>;

/**
 * Holds a report from its first request until the server has it, the phone has queued it, or staff drop it. The store
 * holds it too, and is kept in step also when the screen has left in the middle of a request. `held` is what the store had when
 * the form opened.
 */
export function usePaymentReport(scope: Scope, held: PaymentAttempt | null) {
  const { accountId, businessId } = scope;
  const store = paymentAttemptStore.forGym(accountId, businessId);
  const [attempt, setAttempt] = useState(held);
  const [submission, dispatch] = useReducer(paymentSubmissionReducer, attempt, submissionOf);
  const [ended, setEnded] = useState<Ended | null>(null);
  const { problem, forgetProblem, save } = useSave({ title: "Record payment", isKept: true });

  /** A report that went out unnoted would leave no trace if the application ended now. One that is sent again stands there already. */
  const isNoted = (sent: PaymentAttempt) =>
    sent.wasAmbiguous ||
    store.write(sent).then(
      () => true,
      () => false,
    );

  const send = async (attempt: PaymentAttempt) => {
    setAttempt(attempt);
    dispatch({ type: "submit", requestKey: attempt.requestKey });
    const sent = attempt.wasAmbiguous ? attempt : await withTimeOfWaitingCash(scope, attempt);
    if (!(await isNoted(sent))) {
      setAttempt(null);
      dispatch({ type: "failed", kind: "invalid" });
      return { message: paymentFailureText({ kind: "not-stored" }) };
    }
    const outcome = await sendPaymentReport(scope, sent);
    const kept = outcome.status === "failed" ? outcome.kept : null;
    await store.settle(sent.requestKey, kept).catch(() => undefined);
    setAttempt(kept);
    if (outcome.status === "failed") {
      dispatch({ type: "failed", kind: outcome.kind });
      return { message: paymentFailureText(outcome.failure), kind: outcome.kind, mayBeSaved: kept !== null };
    }
    dispatch({ type: "saved" });
    setEnded(outcome.status === "recorded" ? { kind: "recorded", answer: outcome.answer } : { kind: "queued", sent });
    return null;
  };
  const sendOnce = (attempt: PaymentAttempt) =>
    save(
      async () => {
        const problem = await send(attempt);
        return problem && { ...problem, typed: typedOf(attempt) };
      },
      { about: attempt.summary.memberLabel },
    );

  return {
    view: viewOf(ended, submission, attempt),
    problem,
    /** While true, leaving the screen needs a decision. */
    holdsReport: attempt !== null,
    canSubmit: canStartFirstSubmit(submission, attempt),
    forgetProblem,
    submitFirst: (input: PaymentReportInput, summary: PaymentAttemptSummary) => sendOnce(startPaymentAttempt(newPaymentRequestKey(), input, summary)),
    retryFrozen() {
      if (submission.status === "confirm-retry" && attempt) sendOnce(attempt);
    },
    /** Forgets the report that is held, or that has ended. */
    startAnew() {
      void store.clear().catch(() => undefined);
      setAttempt(null);
      setEnded(null);
      forgetProblem();
      dispatch({ type: "edit" });
    },
  };
}

/**
 * Without a time money counts on the day on which the server hears of it. Cash that waits, for a network or for its new member to be sent,
 * may be another day's by then, and takes its time along; no other does, since the server refuses the time of a phone whose clock is fast.
 */
async function withTimeOfWaitingCash(scope: Scope, attempt: PaymentAttempt): Promise<PaymentAttempt> {
  const { input } = attempt;
  if (input.method !== "cash" || input.reportedMoneyAt) return attempt;
  const reportedMoneyAt = new Date().toISOString();
  const waits = isServerInDoubt() || !(await hasConnection()) || isLocalOptimisticId(await memberIdOnServer({ ...scope, memberId: input.memberId }));
  return waits ? { ...attempt, input: { ...input, reportedMoneyAt } } : attempt;
}

function typedOf({ input, summary }: PaymentAttempt): string {
  const money = formatAmountMinor(summary.amountMinor, summary.currency);
  return [money, paymentMethodLabel(summary.method), summary.branchName, input.reportedExternalReference].filter(Boolean).join(" · ");
}

function submissionOf(held: PaymentAttempt | null): PaymentSubmissionState {
  return held ? { status: "confirm-retry", requestKey: held.requestKey } : startPaymentSubmission();
}

function viewOf(ended: Ended | null, submission: PaymentSubmissionState, attempt: PaymentAttempt | null): PaymentView {
  if (ended) return ended;
  if (submission.status === "confirm-retry" && attempt) return { kind: "confirm-retry", attempt };
  return { kind: "form", sending: submission.status === "sending" && attempt ? attempt.summary : null };
}
