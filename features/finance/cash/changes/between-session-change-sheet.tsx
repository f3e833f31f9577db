/*
 * Draws the form for cash that moved between two sessions. The entries, the sessions to choose
 * from and the sending belong to useBetweenSessionChange; each field only hands its edit to
 * change, and the send button calls record. The chosen closed session settles the branch and the
 * currency of the whole form. The handler is optional, so trouble with the staff list does not
 * stop the form.
 */
import type { CashSession, CashStaff } from "@/features/finance/cash/cash-records";
import { sideOptions } from "@/features/finance/cash/handovers/handover-rules";
import { sessionChoices } from "@/features/finance/cash/session-choices";
import type { CashContext } from "@/features/finance/cash/use-cash-write";
import { AttemptForm, type FormHost } from "@/features/finance/kit/attempt/attempt-form";
import { SendButton } from "@/features/finance/kit/attempt/send-button";
import { FinanceField } from "@/features/finance/kit/fields/finance-field";
import { FinanceSheet } from "@/features/finance/kit/records/finance-sheet";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { Choices } from "@/ui/forms/choices";
import type { OnlineQueryState } from "@/ui/loading/online-query";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { CHANGE_DIRECTIONS } from "./between-session-changes";
import { useBetweenSessionChange } from "./use-between-session-change";

/** `sessions` is the whole list, newest first. */
type BetweenSessionChangeSheetProps = FormHost & { context: CashContext; sessions: readonly CashSession[]; onClose: () => void };

/** Cash that came into a drawer or left it while no session was open there. */
export function BetweenSessionChangeSheet({ context, sessions, onClose, ...host }: BetweenSessionChangeSheetProps) {
  // The host goes to the hook, and what the form needs for the attempt comes back as recording.
  const { staff, closed, prior, entries, change, recording, record } = useBetweenSessionChange({ context, sessions, host });
  // Without a closed session there is nothing to follow, and the labels and the sum below have no
  // currency or branch, so no sheet is drawn.
  if (!prior) return null;
  // The choice speaks in ids while the entries keep the whole session, so the id is turned back
  // into its record here.
  const choosePrior = (chosenId: string) => change({ prior: closed.find(({ id }) => id === chosenId) });
  // The amount is the text as typed, not yet parsed. Currency and branch come from the chosen
  // session and switch with it.
  const sum = { amount: entries.amountText, currency: prior.currency, branch: prior.branch.name };
  return (
    <FinanceSheet visible title="Between-session change" onClose={onClose}>
      <AttemptForm {...recording} action="Change" button={<SendButton label="Record between-session change" sum={sum} onPress={record} />}>
        <Note kind="caption" text="Explains the next opening’s carry-forward. Not a movement." />
        <Choices ground="panel" name="After the closed session" options={sessionChoices(closed)} selected={prior.id} onSelect={choosePrior} />
        <Choices ground="panel" name="Direction" options={CHANGE_DIRECTIONS} selected={entries.direction} onSelect={(direction) => change({ direction })} />
        <FinanceField
          label={`Amount (${prior.currency})`}
          keyboard="decimal-pad"
          value={entries.amountText}
          onChangeText={(amountText) => change({ amountText })}
        />
        <FinanceField
          label="Source or destination"
          value={entries.sourceOrDestination}
          onChangeText={(sourceOrDestination) => change({ sourceOrDestination })}
        />
        <FinanceField label="Purpose" maxLength={500} value={entries.purpose} onChangeText={(purpose) => change({ purpose })} />
        <Heading text="Actual handler (defaults to you)" />
        <HandlerChoice staff={staff} selected={entries.handlerAssignmentId} onSelect={(handlerAssignmentId) => change({ handlerAssignmentId })} />
      </AttemptForm>
    </FinanceSheet>
  );
}

/**
 * An empty selected stands for whoever records the change.
 */
type HandlerChoiceProps = { staff: OnlineQueryState<readonly CashStaff[]>; selected: string; onSelect: (assignmentId: string) => void };

function HandlerChoice({ staff, selected, onSelect }: HandlerChoiceProps) {
  // Only this part waits for the staff list; the other fields can be filled in meanwhile.
  if (staff.status === "loading") return <LoadingBlock what="handlers" />;
  // Covers every state other than loading and ready. Only the choice is missing then: checkChange
  // sends an empty handler as null.
  if (staff.status !== "ready") return <Note kind="caption" text="The handler list could not be read; the change will be recorded against you." />;
  // The empty option comes first, so staff can return to themselves after picking a colleague.
  const options = [{ value: "", label: "Recording staff member" }, ...sideOptions(staff.data, null)];
  return <Choices name="Actual handler" options={options} selected={selected} onSelect={onSelect} />;
}

/**
 * Stands outside HandlerChoice, which may be a loading block, a note or the choices, so the
 * heading stays in all three cases.
 */
function Heading({ text }: { text: string }) {
  return (
    <ThemedText kind="label" strong>
      {text}
    </ThemedText>
  );
}
