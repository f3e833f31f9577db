/*
 * Shows one handover of a cash drawer and, as far as the rights allow, the controls to acknowledge
 * a count, approve an exceptional takeover, cancel or finalize. Rights, side and entries come from
 * `useHandover`. The first three actions share the form in `acting`, while finalizing has its own
 * pending state and failure. With nothing left to do or to tell, only the record row remains.
 */
import type { CashHandover, CashSession } from "@/features/finance/cash/cash-records";
import { RecordCard } from "@/features/finance/cash/record-card";
import type { CashContext } from "@/features/finance/cash/use-cash-write";
import { ActionFeedback } from "@/features/finance/kit/attempt/action-feedback";
import { AttemptForm, type FormHost } from "@/features/finance/kit/attempt/attempt-form";
import { MoneyButton } from "@/features/finance/kit/attempt/send-button";
import { FinanceField } from "@/features/finance/kit/fields/finance-field";
import { statusLabel, statusTone } from "@/features/finance/kit/money-words";
import { RecordRow } from "@/features/finance/kit/records/record-row";
import { ActionButton } from "@/ui/blocks/action-button";
import { formatDateTime } from "@/ui/text/display-dates";
import { formatMinorCurrency } from "@/ui/text/money-format";
import { Note } from "@/ui/text/note";
import { useHandover } from "./use-handover";

type HandoverCardProps = FormHost & { context: CashContext; handover: CashHandover; session: CashSession };

/**
 * The session's permissions are renamed to `caller`, because `permissions` below are those of the
 * handover. Whatever props are left over form the host for the writes.
 */
export function HandoverCard({ context, handover, session: { branch, currency, permissions: caller }, ...host }: HandoverCardProps) {
  const { permissions, side, entries, change, acting, finalizing, acknowledge, approve, cancel, finalize } = useHandover({ context, handover, currency, host });
  const { createdAt, disagreement, agreedAmountMinor, status } = handover;
  const { attempt, failure, validation } = acting.form;
  // These rights are already merged with those the form began with, so one of them can still be
  // set after the newest handover has dropped it.
  const canAcknowledge = permissions.acknowledgeOutgoing || permissions.acknowledgeIncoming;
  const isSettled = !canAcknowledge && !permissions.approve && !permissions.resolve && !permissions.cancel;
  // Disagreeing counts are not mentioned while an attempt is open. The agreed amount is compared
  // with null, so an agreed 0 still shows as a sum.
  const record = (
    <RecordRow
      title="Handover"
      meta={`${formatDateTime(createdAt)}${disagreement && !attempt ? " · disagreeing counts" : ""}`}
      value={agreedAmountMinor === null ? null : formatMinorCurrency(agreedAmountMinor, currency)}
      status={statusLabel(status)}
      statusTone={statusTone(status)}
    />
  );
  // Rights can disappear while an attempt is open or a message is still to be read. Each of these
  // four conditions keeps the form on screen then; otherwise the message would go away together
  // with the buttons.
  if (isSettled && !attempt && !failure && !validation && !finalizing.failure) return <RecordCard record={record}>{null}</RecordCard>;
  // The form gets no button of its own, since several actions share it and each brings one. `side`
  // also builds the key of the staff member expected to count: "incoming" reads
  // `incomingAssignmentId`, and the note appears when that is not the caller. One reason field
  // serves both approval and cancellation, and its label names both uses only when approval is
  // allowed.
  return (
    <RecordCard record={record}>
      <AttemptForm {...acting} action="Handover" button={null}>
        {canAcknowledge ? (
          <>
            {handover[`${side}AssignmentId`] === caller.assignmentId ? null : (
              <Note text={`This count is for the ${side} staff member, who can enter it on their own phone.`} />
            )}
            <FinanceField label="Your counted amount (₹)" keyboard="decimal-pad" value={entries.amount} onChangeText={(amount) => change({ amount })} />
            <MoneyButton label="Acknowledge handover" sum={{ amount: entries.amount, currency, branch: branch.name }} onPress={acknowledge} />
          </>
        ) : null}
        {permissions.approve || permissions.cancel ? (
          <FinanceField
            label={permissions.approve ? "Reason (exceptional takeover or cancellation)" : "Cancellation reason"}
            maxLength={500}
            value={entries.reason}
            onChangeText={(reason) => change({ reason })}
          />
        ) : null}
        {permissions.approve ? <ActionButton variant="quiet" label="Approve exceptional takeover" onPress={approve} /> : null}
        {finalizing.failure ? <ActionFeedback tone="error" message={finalizing.failure.message} /> : null}
        {permissions.resolve ? (
          <ActionButton variant="quiet" label={finalizing.pending ? "Finalizing…" : "Finalize handover"} disabled={finalizing.pending} onPress={finalize} />
        ) : null}
        {permissions.cancel ? <ActionButton variant="quiet" label="Cancel handover" onPress={cancel} /> : null}
      </AttemptForm>
    </RecordCard>
  );
}
