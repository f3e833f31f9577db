/*
 * Lists the counts of a cash session and lets the user start one, complete it with an amount or
 * abandon it with a reason. The draft and the writes come from useCounts, and the tab chooses what
 * to show from them. A count in hand replaces the start buttons with the amount and reason fields,
 * so no second one can be started from here meanwhile. The start attempt appears in one of three
 * places, depending on permission and on whether an attempt is held.
 */
import { ActionFeedback } from "@/features/finance/kit/attempt/action-feedback";
import { AttemptForm, type FormHost } from "@/features/finance/kit/attempt/attempt-form";
import { MoneyButton } from "@/features/finance/kit/attempt/send-button";
import { FieldError } from "@/features/finance/kit/fields/field-error";
import { FinanceField } from "@/features/finance/kit/fields/finance-field";
import { statusLabel } from "@/features/finance/kit/money-words";
import { ListCard } from "@/features/finance/kit/records/list-card";
import { RecordRow } from "@/features/finance/kit/records/record-row";
import { ActionButton } from "@/ui/blocks/action-button";
import { WrapRow } from "@/ui/blocks/wrap-row";
import { formatDateTime } from "@/ui/text/display-dates";
import { formatMinorCurrency } from "@/ui/text/money-format";
import { Note } from "@/ui/text/note";
import type { CashSession, CashSessionDetail } from "./cash-records";
import type { CashContext } from "./use-cash-write";
import { type CountPurpose, useCounts } from "./use-counts";

/**
 * The order here is the order of the buttons. The purpose is what start receives; the label is for
 * display.
 */
const STARTS: readonly { purpose: CountPurpose; label: string }[] = [
  { purpose: "baseline", label: "Baseline count" },
  { purpose: "closing", label: "Closing count" },
  { purpose: "handover", label: "Handover count" },
];

type CountsTabProps = FormHost & { context: CashContext; session: CashSession; counts: CashSessionDetail["counts"] };

export function CountsTab({ context, session, counts, ...host }: CountsTabProps) {
  // The one busy flag goes to the start, complete and abandon buttons alike, so whatever sets it
  // blocks all three.
  const { count, entries, change, problem, starting, completing, abandoning, refusal, busy, start, complete, abandon } = useCounts({ context, session, host });
  // Manage permission is needed in either case; beyond it, an open session or a count in hand is
  // enough. A session that is no longer open thus keeps its controls while count is set and loses
  // them once count is null.
  const mayCount = session.permissions.manage && (session.state === "open" || count !== null);
  // Also below the note: a refused start or end may come because the session has been closed meanwhile.
  const started = (
    <AttemptForm {...starting} action="Count start" button={null}>
      {refusal ? <ActionFeedback tone="error" message={refusal.message} /> : null}
    </AttemptForm>
  );
  // The list of counts is left out here too: the note and the start attempt are all that remains.
  if (!mayCount) {
    return (
      <>
        <Note text="Counts need this session’s management permission." />
        {started}
      </>
    );
  }
  // A held attempt moves the start form above the fields; without one it stands last, below the
  // start buttons. The two conditions are opposites, so the form is not drawn twice.
  const isHeld = starting.form.attempt !== null;
  // A count without an amount shows no value, while a counted zero is a real amount and is
  // formatted, which is why the test is for null and not for a falsy number. Abandoning needs a
  // reason with more than blanks in it.
  return (
    <>
      {counts.length > 0 ? (
        <ListCard>
          {counts.map(({ id, purpose, startedAt, state, countedAmountMinor }) => (
            <RecordRow
              key={id}
              title={`${statusLabel(purpose)} count`}
              meta={formatDateTime(startedAt)}
              status={statusLabel(state)}
              value={countedAmountMinor === null ? null : formatMinorCurrency(countedAmountMinor, session.currency)}
            />
          ))}
        </ListCard>
      ) : null}
      {isHeld ? started : null}
      {count ? (
        <>
          <FinanceField
            label={`Counted amount for the ${count.purpose} count (₹)`}
            keyboard="decimal-pad"
            value={entries.amount}
            onChangeText={(amount) => change({ amount })}
          />
          {problem ? <FieldError message={problem} /> : null}
          {completing.failure ? <ActionFeedback tone="error" message={completing.failure.message} /> : null}
          <MoneyButton
            label={completing.pending ? "Completing…" : "Complete count"}
            disabled={busy}
            sum={{ amount: entries.amount, currency: session.currency, branch: session.branch.name }}
            onPress={complete}
          />
          <Note kind="caption" text="A closing count closes the session." />
          <FinanceField label="Abandon reason" maxLength={500} value={entries.reason} onChangeText={(reason) => change({ reason })} />
          {abandoning.failure ? <ActionFeedback tone="error" message={abandoning.failure.message} /> : null}
          <ActionButton
            variant="quiet"
            label={abandoning.pending ? "Abandoning…" : "Abandon count"}
            disabled={busy || !entries.reason.trim()}
            onPress={abandon}
          />
        </>
      ) : (
        <WrapRow>
          {STARTS.map(({ purpose, label }) => (
            <ActionButton key={purpose} variant="quiet" label={label} disabled={busy} onPress={() => start(purpose)} />
          ))}
        </WrapRow>
      )}
      {isHeld ? null : started}
    </>
  );
}
