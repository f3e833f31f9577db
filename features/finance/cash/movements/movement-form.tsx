/*
 * Draws the form that records a new movement on a cash session. The hook holds the entries, works
 * out which kinds the permissions allow and submits the checked result, while the fields here only
 * show entries and report changes. Which fields appear depends on the chosen kind: an expense asks
 * for a payee, a return for the outflow it gives back.
 */
import type { CashMovement, CashSession } from "@/features/finance/cash/cash-records";
import type { CashContext } from "@/features/finance/cash/use-cash-write";
import { AttemptForm, type FormHost } from "@/features/finance/kit/attempt/attempt-form";
import { SendButton } from "@/features/finance/kit/attempt/send-button";
import { FinanceField } from "@/features/finance/kit/fields/finance-field";
import { moneyMethodLabel } from "@/features/finance/kit/money-words";
import { Panel } from "@/ui/blocks/panel";
import { Choices } from "@/ui/forms/choices";
import { Note } from "@/ui/text/note";
import { isReturn, movementChoices } from "./movement-rules";
import { useRecordMovement } from "./use-record-movement";

type MovementFormProps = FormHost & { context: CashContext; session: CashSession; movements: readonly CashMovement[] };

export function MovementForm({ context, session, movements, ...host }: MovementFormProps) {
  const { kinds, entries, change, originals, movement, record } = useRecordMovement({ context, session, movements, host });
  // An existing attempt keeps the form up even when no kind may be recorded any more. Otherwise
  // its state would vanish behind the notice as soon as the permissions changed.
  if (kinds.length === 0 && !movement.form.attempt) {
    return (
      <Panel title="Movements unavailable">
        <Note text="This session does not authorize you to record movements." />
      </Panel>
    );
  }
  const options = kinds.map((kind) => ({ value: kind, label: moneyMethodLabel(kind) }));
  // The originals are already narrowed to the chosen kind, and the list is empty for a kind that
  // is no return. So a picker appears only for a return that has something to give back, and a
  // return without one gets the explanatory note.
  const outflows = movementChoices(originals);
  // The amount is still the raw text of the field, so it may be empty or not a number;
  // checkMovement parses it only on submit.
  const sum = { amount: entries.amount, currency: session.currency, branch: session.branch.name };
  return (
    <AttemptForm {...movement} action="Movement" button={<SendButton label="Record movement" sum={sum} onPress={record} />}>
      <Choices ground="panel" name="Kind of movement" options={options} selected={entries.kind} onSelect={(kind) => change({ kind })} />
      <FinanceField label="Amount (₹)" keyboard="decimal-pad" value={entries.amount} onChangeText={(amount) => change({ amount })} />
      <FinanceField label="Description" maxLength={500} value={entries.description} onChangeText={(description) => change({ description })} />
      {entries.kind === "expense" ? (
        <FinanceField label="Payee (counterparty, required for an expense)" value={entries.payee} onChangeText={(payee) => change({ payee })} />
      ) : null}
      {outflows.length > 0 ? (
        <Choices ground="panel" name="Original outflow" options={outflows} selected={entries.originalId} onSelect={(originalId) => change({ originalId })} />
      ) : isReturn(entries.kind) ? (
        <Note kind="caption" text="No eligible original outflow in this session yet — a return must reference the expense or deposit removal it gives back." />
      ) : null}
    </AttemptForm>
  );
}
