import { AttemptForm } from "@/features/finance/kit/attempt/attempt-form";
import { FinanceField } from "@/features/finance/kit/fields/finance-field";
import { ActionButton } from "@/ui/blocks/action-button";
import { Choices } from "@/ui/forms/choices";
import { formatMinorCurrency } from "@/ui/text/money-format";
import { BankEvidenceFields } from "./bank-evidence-fields";
import type { DepositFormProps } from "./use-deposit";

const OUTCOMES = [
  { value: "verified_deposit", label: "Verified deposit" },
  { value: "physical_return", label: "Physical return" },
] as const;

/** An authorised loss: cash that neither reached the bank nor came back. */
export function DepositLossForm({ entries, change, write }: DepositFormProps<"losing">) {
  return (
    <AttemptForm {...write} action="Deposit action" button={<ActionButton variant="quiet" label="Record discrepancy" onPress={write.send} />}>
      <FinanceField
        label="Discrepancy amount (₹)"
        keyboard="decimal-pad"
        value={entries.discrepancyAmount}
        onChangeText={(discrepancyAmount) => change({ discrepancyAmount })}
      />
      <FinanceField
        label="Discrepancy reason"
        maxLength={500}
        value={entries.discrepancyReason}
        onChangeText={(discrepancyReason) => change({ discrepancyReason })}
      />
    </AttemptForm>
  );
}

/** Late evidence turns a chosen discrepancy into what it really was, once somebody approves. */
export function ReclassificationForm({ deposit, entries, change, write }: DepositFormProps<"reclassifying">) {
  const { discrepancyId } = entries;
  const discrepancies = deposit.discrepancies.map(({ id, amountMinor, reason }) => ({
    value: id,
    label: `${formatMinorCurrency(amountMinor, deposit.currency)} · ${reason.slice(0, 24)}`,
  }));
  const choose = (id: string) => change({ discrepancyId: id === discrepancyId ? "" : id });
  const chips = <Choices ground="panel" name="Discrepancy to reclassify" options={discrepancies} selected={discrepancyId} onSelect={choose} />;
  if (!discrepancyId && !write.form.attempt) return chips;
  return (
    <AttemptForm {...write} action="Deposit action" button={<ActionButton variant="quiet" label="Request reclassification" onPress={write.send} />}>
      {chips}
      <Choices name="What it was" options={OUTCOMES} selected={entries.reclassifyAs} onSelect={(reclassifyAs) => change({ reclassifyAs })} />
      <FinanceField
        label="Reclassification reason"
        maxLength={500}
        value={entries.reclassificationReason}
        onChangeText={(reclassificationReason) => change({ reclassificationReason })}
      />
      {entries.reclassifyAs === "verified_deposit" ? <BankEvidenceFields entries={entries} change={change} purpose=" (for this reclassification)" /> : null}
    </AttemptForm>
  );
}
