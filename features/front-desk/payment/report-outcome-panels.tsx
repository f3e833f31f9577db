/*
 * Shows what became of a payment report: recorded by the server, saved on the phone, or of unknown
 * outcome. The three exported panels put their rows into OutcomePanel, which announces the title
 * and brings the result into view; the two that have no server answer draw the attempt's own
 * summary through SummaryRows. Nothing is sent from here: the callbacks passed in lead on to the
 * next step, and the only state the panels own is the tick that unlocks a new payment.
 */
import { type ReactNode, useEffect, useState } from "react";
import type { Scope } from "@/data/local/scopes/scope-store";
import { keptCopy, OFFLINE_SAVED_CASH_COPY } from "@/data/outbox/outbox";
import { useKeptState } from "@/data/outbox/use-outbox";
import { AlertText } from "@/features/frame/alert-text";
import { announce } from "@/platform/page/announce";
import { ActionButton } from "@/ui/blocks/action-button";
import { Panel } from "@/ui/blocks/panel";
import { Revealed } from "@/ui/blocks/pinned-bar";
import { Row } from "@/ui/blocks/row";
import { OptionChip } from "@/ui/forms/option-chip";
import { formatAmountMinor } from "@/ui/forms/payment-amount";
import { Note } from "@/ui/text/note";
import { paymentMethodLabel } from "@/ui/text/payment-methods";
import { LeavePrompt } from "./leave-prompt";
import { ambiguousPaymentCopy, type PaymentAttempt, type PaymentAttemptSummary } from "./payment-submission";
import type { ReportAnswer } from "./send-payment-report";
import type { LeaveGuard } from "./use-leave-guard";

type RecordedPanelProps = { answer: ReportAnswer; gymName: string; onRecordAnother: () => void };

/**
 * The rows are read from the server's answer rather than from the attempt's summary, so the
 * acknowledgement reference can be shown here. A replayed report changes the title alone.
 */
export function RecordedPanel({ answer, gymName, onRecordAnother }: RecordedPanelProps) {
  const { report, replayed } = answer;
  return (
    <OutcomePanel title={replayed ? "Already recorded" : "Recorded"}>
      <Row label="Gym" value={gymName} />
      <Row label="Member" value={`${report.memberName} (${report.memberNumber})`} />
      <Row label="Reported amount" value={formatAmountMinor(report.amountMinor, report.currency)} />
      <Row label="Method" value={paymentMethodLabel(report.method)} />
      <Row label="Receiving branch" value={report.receivingBranchName} />
      <Row label="ACK" value={report.acknowledgementReference} />
      <AlertText text="It stays pending until it is confirmed in Payments." />
      <ActionButton label="Record another" onPress={onRecordAnother} />
    </OutcomePanel>
  );
}

type QueuedPanelProps = { scope: Scope; sent: PaymentAttempt; gymName: string; onRecordAnother: () => void };

export function QueuedPanel({ scope, sent, gymName, onRecordAnother }: QueuedPanelProps) {
  // Looked up by the request key, which is also the report's id in the outbox, so the text speaks
  // of this one report. The caption about a refusal is shown in the "waiting" state alone.
  const state = useKeptState(scope, sent.requestKey);
  return (
    <OutcomePanel title="Saved on this phone">
      <AlertText text={keptCopy(state, OFFLINE_SAVED_CASH_COPY)} />
      <SummaryRows summary={sent.summary} gymName={gymName} />
      {state === "waiting" ? <Note kind="caption" text="A refusal from the server appears under Needs attention." /> : null}
      <ActionButton label="Record another" onPress={onRecordAnother} />
    </OutcomePanel>
  );
}

type ConfirmRetryPanelProps = {
  summary: PaymentAttemptSummary;
  gymName: string;
  /**
   * May be empty. Then ambiguousPaymentCopy takes its place as the alert and the caption below is
   * dropped, so that the same words don't stand there twice.
   */
  problem: string;
  leave: LeaveGuard;
  onRetry: () => void;
  onStartNew: () => void;
};

/** The only ways on from a report that may have been saved: the same request, or a new one once Payments was looked at. */
export function ConfirmRetryPanel({ summary, gymName, problem, leave, onRetry, onStartNew }: ConfirmRetryPanelProps) {
  // Lives as long as the panel is mounted, so a panel that is mounted afresh starts with the new
  // payment locked, and a second press on the chip locks it again. A retry needs no tick because
  // it repeats the same report.
  const [checkedPayments, setCheckedPayments] = useState(false);
  return (
    <OutcomePanel title="Payment report not confirmed as saved">
      <AlertText text={problem || ambiguousPaymentCopy} />
      <SummaryRows summary={summary} gymName={gymName} />
      {problem ? <Note kind="caption" text={ambiguousPaymentCopy} /> : null}
      <ActionButton label="Retry same report" onPress={onRetry} />
      <Note kind="caption" text="A new payment could record the same money twice." />
      <OptionChip label="I checked Payments — it is not there" selected={checkedPayments} onPress={() => setCheckedPayments(!checkedPayments)} />
      <ActionButton label="Start a new payment" variant="quiet" disabled={!checkedPayments} onPress={onStartNew} />
      <LeavePrompt leave={leave} />
    </OutcomePanel>
  );
}

/** Whoever pressed a button further down must see what came of it, or hear it. */
function OutcomePanel({ title, children }: { title: string; children: ReactNode }) {
  // Runs after the first render and again when the title changes; new children under the same
  // title are not announced.
  useEffect(() => announce(title), [title]);
  return (
    <Revealed>
      <Panel title={title}>{children}</Panel>
    </Revealed>
  );
}

/**
 * Amounts are in the currency's minor unit: 150050 with INR stands for 1,500.50 rupees.
 */
function SummaryRows({ summary, gymName }: { summary: PaymentAttemptSummary; gymName: string }) {
  return (
    <>
      <Row label="Gym" value={gymName} />
      <Row label="Member" value={summary.memberLabel} />
      <Row label="Receiving branch" value={summary.branchName} />
      <Row label="Reported amount" value={formatAmountMinor(summary.amountMinor, summary.currency)} />
      <Row label="Method" value={paymentMethodLabel(summary.method)} />
    </>
  );
}
