/*
 * Takes a payment report from empty fields to its outcome. The draft hook holds and checks the
 * fields, the search hook finds members, and the report hook sends the request and says through
 * `view` what to show: the form, a result, or the question whether to retry. A submit runs from
 * the draft's check to the report hook, or to the first panel with an error. The leave guard is
 * active while the report hook holds a report.
 */
import { type ReactNode, useRef } from "react";
import type { HostInstance, TextInputInstance } from "react-native";
import { AlertText } from "@/features/frame/alert-text";
import { ActionButton } from "@/ui/blocks/action-button";
import { Panel } from "@/ui/blocks/panel";
import { PinnedBar, Revealed, useReveal } from "@/ui/blocks/pinned-bar";
import { BranchChoice } from "@/ui/forms/branch-choice";
import { Choices } from "@/ui/forms/choices";
import { Field } from "@/ui/forms/field";
import { MoneyField } from "@/ui/forms/money-field";
import { formatAmountMinor, parseAmountMinor } from "@/ui/forms/payment-amount";
import { SumLine } from "@/ui/forms/sum-line";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { LeavePrompt } from "./leave-prompt";
import { MemberPanel } from "./member-panel";
import { MoneyTimePanel } from "./money-time-panel";
import { type PaymentReportErrors, paymentMethodOptions, paymentReportCurrency } from "./payment-report";
import type { PaymentAttempt } from "./payment-submission";
import { ReceivingEndpoints } from "./receiving-endpoints";
import { ConfirmRetryPanel, QueuedPanel, RecordedPanel } from "./report-outcome-panels";
import { ReportPanel } from "./report-panel";
import { useLeaveGuard } from "./use-leave-guard";
import { useMemberSearch } from "./use-member-search";
import { usePaymentReport } from "./use-payment-report";
import { type DraftFields, type ReceivingBranch, type SelectedMember, useReportDraft } from "./use-report-draft";

export type PaymentReportFormProps = {
  accountId: string;
  businessId: string;
  gymName: string;
  /** In which the time of the money is read. */
  timezone: string;
  branches: readonly ReceivingBranch[];
  /** Whether the server was reachable when the screen opened. */
  online: boolean;
  initialMember: SelectedMember | null;
  /** A report whose outcome nobody knows yet. */
  held: PaymentAttempt | null;
  /** Stands in place of the fields for whoever may only settle what is held. */
  denial?: ReactNode;
  /** Stands above the fields, but not above what became of a report. */
  notice?: ReactNode;
};

/**
 * Follows the panels from top to bottom, so with errors in both amount and reference the amount is
 * shown first. The method has no place here, as its panel shows no error.
 */
const PANEL_ORDER: readonly (keyof PaymentReportErrors)[] = ["member", "branch", "amount", "reportedMoneyAt", "reference"];

/** Records money that a member says they paid. Somebody confirms it later in Payments. */
export function PaymentReportForm({ accountId, businessId, gymName, timezone, branches, online, initialMember, held, denial, notice }: PaymentReportFormProps) {
  const scope = { accountId, businessId };
  const draft = useReportDraft({ branches, timezone, initialMember });
  // The search reads the member choice from the draft and puts its own errors there, so the member
  // panel has a single place to take its error from.
  const search = useMemberSearch({ scope, online, typed: draft.memberChoice, onError: draft.setMemberError });
  const report = usePaymentReport(scope, held);
  const leave = useLeaveGuard(report.holdsReport);
  // Filled by the ref callbacks below and read when a submit fails. A ref rather than state,
  // because attaching a panel must not draw the form again.
  const panels = useRef<Partial<Record<keyof PaymentReportErrors, HostInstance | null>>>({});
  const inputs = useRef<Partial<Record<keyof PaymentReportErrors, TextInputInstance | null>>>({});
  const reveal = useReveal();

  function submitFirst() {
    // The button is disabled while sending, but the keyboard's done key in the reference field
    // leads here too, so the check stands in the function itself.
    if (!report.canSubmit) return;
    // Comes before the check, so that the problem of an earlier attempt does not stay above new
    // field errors.
    report.forgetProblem();
    const complete = draft.complete();
    if (complete.ok) {
      // Closes a leave prompt that may still be open, as its "Keep editing" button does, before
      // the report goes out.
      leave.stay();
      report.submitFirst(complete.input, complete.summary);
    } else {
      const first = PANEL_ORDER.find((field) => complete.errors[field]);
      if (!first) return;
      // By then the panel holds its error as well. The focus alone would bring the input into view without it.
      requestAnimationFrame(() => {
        // The branch panel registers no input, so for a missing branch the focus step does nothing
        // and the panel is just revealed.
        inputs.current[first]?.focus();
        reveal(panels.current[first] ?? null);
      });
    }
  }

  // Drops the report but keeps the draft: after "start new" on the retry panel, the fields still
  // hold what was typed.
  function startNewPayment() {
    leave.stay();
    report.startAnew();
  }

  // Used once a report is recorded or queued. The next payment is a different one, so the draft
  // and the search are emptied too.
  function recordAnother() {
    startNewPayment();
    draft.reset();
    search.reset();
  }

  const { view, problem } = report;
  // Outcomes are checked before `denial`, so that somebody without access to the fields can still
  // see and settle a held report. These returns must stay below the hooks, which have to run in
  // the same order on each render.
  if (view.kind === "recorded") return <RecordedPanel answer={view.answer} gymName={gymName} onRecordAnother={recordAnother} />;
  if (view.kind === "queued") return <QueuedPanel scope={scope} sent={view.sent} gymName={gymName} onRecordAnother={recordAnother} />;
  if (view.kind === "confirm-retry") {
    // The retry panel shows the summary frozen with the attempt, not the draft, which may be empty
    // or changed by now.
    const { summary } = view.attempt;
    return <ConfirmRetryPanel summary={summary} gymName={gymName} problem={problem} leave={leave} onRetry={report.retryFrozen} onStartNew={startNewPayment} />;
  }

  const sending = view.sending !== null;
  // While a report is on its way the form stays, even if access is denied meanwhile; the denial
  // takes its place once nothing is being sent.
  if (denial && !sending) return denial;
  const { fields, errors, change } = draft;
  // While sending, the pinned bar shows what was sent; otherwise it follows the fields as they are
  // typed.
  const { branchName, amountMinor } = view.sending ?? sumOf(fields, branches);
  // Makes a ref callback for one field. React calls it with null when the panel goes away, so no
  // removed panel stays in the map.
  const panelOf = (field: keyof PaymentReportErrors) => (panel: HostInstance | null) => {
    panels.current[field] = panel;
  };
  const inputOf = (field: keyof PaymentReportErrors) => (input: TextInputInstance | null) => {
    inputs.current[field] = input;
  };
  return (
    <>
      {notice}
      <ThemedText kind="label" tone="muted">
        For {gymName}.
      </ThemedText>
      {problem ? (
        <Revealed>
          <Panel title="Could not record this payment">
            <AlertText text={problem} />
          </Panel>
        </Revealed>
      ) : null}
      <MemberPanel
        ref={panelOf("member")}
        inputRef={inputOf("member")}
        search={search}
        member={draft.member}
        error={errors.member}
        disabled={sending}
        onSelect={draft.selectMember}
      />
      <ReportPanel
        ref={panelOf("branch")}
        title="Receiving branch"
        note={branches.length === 0 ? "No branch is available for this gym." : null}
        error={errors.branch}
      >
        <BranchChoice
          name="Receiving branch"
          branches={branches}
          selectedId={fields.branchId}
          disabled={sending}
          onSelect={(branchId) => change("branchId", branchId)}
        />
      </ReportPanel>
      <ReportPanel
        ref={panelOf("amount")}
        title={`Reported amount (${paymentReportCurrency})`}
        note={`Up to 2 decimal places for ${paymentReportCurrency}.`}
        error={errors.amount}
      >
        <MoneyField
          ref={inputOf("amount")}
          currency={paymentReportCurrency}
          spokenLabel={`Reported amount in ${paymentReportCurrency}`}
          value={fields.amountText}
          onChangeText={(text) => change("amountText", text)}
          invalid={Boolean(errors.amount)}
          editable={!sending}
        />
      </ReportPanel>
      <ReportPanel title="Method" note={online ? null : "Offline saves are cash only."}>
        <Choices
          name="Method"
          options={paymentMethodOptions.map((option) => ({ ...option, disabled: !online && option.value !== "cash" }))}
          selected={fields.method}
          disabled={sending}
          onSelect={(method) => change("method", method)}
        />
      </ReportPanel>
      <MoneyTimePanel
        ref={panelOf("reportedMoneyAt")}
        inputRef={inputOf("reportedMoneyAt")}
        fields={fields}
        timezone={timezone}
        error={errors.reportedMoneyAt}
        disabled={sending}
        onChange={change}
        onDone={() => inputs.current.reference?.focus()}
      />
      <ReportPanel ref={panelOf("reference")} title="Member or bank reference (optional)" error={errors.reference}>
        <Field
          ref={inputOf("reference")}
          spokenLabel="Member or bank reference, optional"
          placeholder="Reference"
          returnKeyType="done"
          onSubmitEditing={submitFirst}
          value={fields.referenceText}
          onChangeText={(text) => change("referenceText", text)}
          invalid={Boolean(errors.reference)}
          editable={!sending}
        />
      </ReportPanel>
      <Note kind="caption" text="A pending report never reduces a balance." />
      <PinnedBar>
        <SumLine
          branchName={branchName}
          branchLabel="Receiving branch"
          amount={formatAmountMinor(amountMinor, paymentReportCurrency)}
          isEntered={amountMinor > 0}
        />
        <ActionButton label={sending ? "Recording payment…" : "Record pending report"} disabled={sending} onPress={submitFirst} />
      </PinnedBar>
      <LeavePrompt leave={leave} />
      <ReceivingEndpoints businessId={businessId} />
    </>
  );
}

/**
 * What the pinned bar shows before sending. The name is empty without a chosen branch, and the
 * amount is in minor units.
 */
type Sum = { branchName: string; amountMinor: number };

/**
 * Never fails on half-typed input: text that parses to 1250 minor units gives 1250, and text that
 * does not parse gives 0, which the bar treats as not entered. An id that matches no branch gives
 * an empty name.
 */
function sumOf({ amountText, branchId }: DraftFields, branches: readonly ReceivingBranch[]): Sum {
  const amount = parseAmountMinor(amountText, paymentReportCurrency, "");
  return { branchName: branches.find(({ id }) => id === branchId)?.name ?? "", amountMinor: amount.ok ? amount.minor : 0 };
}
