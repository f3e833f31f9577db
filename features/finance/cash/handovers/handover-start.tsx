/*
 * Offers the start of a staff handover: a button opens a sheet in which the outgoing and the
 * incoming staff member are chosen and sent. `useStartHandover` supplies the options, the
 * selection and the write, while the sheet's visibility is kept here. News of a change passes
 * through the sheet before it reaches the caller.
 */
import type { CashHandover, CashSession } from "@/features/finance/cash/cash-records";
import type { CashContext } from "@/features/finance/cash/use-cash-write";
import { AttemptForm, type FormHost } from "@/features/finance/kit/attempt/attempt-form";
import { SendButton } from "@/features/finance/kit/attempt/send-button";
import { FinanceSheet } from "@/features/finance/kit/records/finance-sheet";
import { ActionButton } from "@/ui/blocks/action-button";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { Choices } from "@/ui/forms/choices";
import { FieldLabel } from "@/ui/forms/field-label";
import { useInnerSheet } from "@/ui/sheets/inner-sheet";
import { Note } from "@/ui/text/note";
import { useStartHandover } from "./use-start-handover";

type HandoverStartProps = FormHost & { context: CashContext; session: CashSession; handovers: readonly CashHandover[] };

export function HandoverStart({ context, session, handovers, onChanged, ...others }: HandoverStartProps) {
  const sheet = useInnerSheet();
  // `onChanged` is taken out of the props and handed to `closeThen`, so the caller's handler is
  // tied to the closing of the sheet and not called directly by the write.
  const host = { ...others, onChanged: () => sheet.closeThen(onChanged) };
  const { staffIsLoading, outgoing, incoming, choose, starting, start } = useStartHandover({ context, session, handovers, host });
  // Undefined while nobody is chosen, or when the chosen id is not among the options.
  const incomingName = incoming.options.find(({ value }) => value === incoming.selected)?.label;
  // All three must hold. `activeCount` is compared with null, so a count of any kind, even a zero,
  // takes the button away. The sheet does not depend on this.
  const isOffered = session.state === "open" && session.activeCount === null && session.permissions.manage;
  // The incoming options are empty while the staff is loading as well as after a failed read, so
  // the note waits for `staffIsLoading` to end before it speaks of a list that could not be read.
  return (
    <>
      {isOffered ? <ActionButton variant="quiet" label="Start staff handover" onPress={sheet.open} /> : null}
      {/* Also after a refusal that takes the button away. */}
      <FinanceSheet title="Start handover" visible={sheet.visible} onClose={sheet.close} onClosed={sheet.onClosed}>
        <AttemptForm {...starting} action="Handover" about={incomingName} button={<SendButton label="Start handover" onPress={start} />}>
          <Note kind="caption" text="One shared count; both staff acknowledge the same figure." />
          <FieldLabel ground="panel" text="Outgoing staff member" />
          {staffIsLoading ? (
            <LoadingBlock what="staff" />
          ) : (
            <Choices name="Outgoing staff member" {...outgoing} onSelect={(assignmentId) => choose({ outgoing: assignmentId })} />
          )}
          <FieldLabel ground="panel" text="Incoming staff member" />
          <Choices name="Incoming staff member" {...incoming} onSelect={(assignmentId) => choose({ incoming: assignmentId })} />
          {incoming.options.length === 0 && !staffIsLoading ? <Note text="The staff list could not be read." /> : null}
        </AttemptForm>
      </FinanceSheet>
    </>
  );
}
