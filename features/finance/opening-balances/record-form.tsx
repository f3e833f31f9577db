/*
 * Draws the form for recording an opening balance. All state and actions come from
 * useRecordBalance: fields report what is typed through change, and the send button calls record,
 * which prepares the draft and sends it by the same form and write that AttemptForm gets.
 */
import { AttemptForm } from "@/features/finance/kit/attempt/attempt-form";
import { SendButton } from "@/features/finance/kit/attempt/send-button";
import { BranchField } from "@/features/finance/kit/fields/branch-field";
import { FinanceField } from "@/features/finance/kit/fields/finance-field";
import { MemberFinder } from "@/features/finance/kit/fields/member-finder";
import { Choices } from "@/ui/forms/choices";
import { isOfMember, OPENING_KINDS } from "./opening-balance";
import { type BalanceRecording, useRecordBalance } from "./use-record-balance";

/**
 * The kind decides which party is asked for: a finder for kinds of a member, a typed name for a
 * supplier. It is set by chooseKind, not by change, because a member found earlier has to go with
 * it.
 */
export function RecordForm(props: BalanceRecording) {
  const { currency, branches, finder, draft, change, chooseKind, form, write, record } = useRecordBalance(props);
  // Shown with the send button. The amount is the text as typed, and the branch name stays
  // undefined until the branches have loaded and one of them has the chosen id.
  const sum = { amount: draft.amount, currency, branch: branches.data?.find(({ id }) => id === draft.branchId)?.name };
  return (
    <AttemptForm action="Record balance" form={form} write={write} host={props.host} button={<SendButton label="Record balance" sum={sum} onPress={record} />}>
      <Choices ground="panel" name="Kind of balance" options={OPENING_KINDS} selected={draft.kind} onSelect={chooseKind} />
      <BranchField branches={branches} selectedId={draft.branchId} onSelect={(branchId) => change({ branchId })} />
      {isOfMember(draft.kind) ? (
        <MemberFinder finder={finder} />
      ) : (
        <FinanceField label="Supplier name" maxLength={120} value={draft.supplier} onChangeText={(supplier) => change({ supplier })} />
      )}
      <FinanceField
        label={`Amount (${currency === "INR" ? "₹" : currency})`}
        keyboard="decimal-pad"
        value={draft.amount}
        onChangeText={(amount) => change({ amount })}
      />
      <FinanceField
        label="Cutover date (YYYY-MM-DD)"
        dateForm="YYYY-MM-DD"
        hint="Gym time"
        value={draft.cutover}
        onChangeText={(cutover) => change({ cutover })}
      />
      <FinanceField label="Reference" isReference value={draft.reference} onChangeText={(reference) => change({ reference })} />
    </AttemptForm>
  );
}
