/*
 * Draws the form that records a discrepancy and the one that asks to reclassify a recorded one.
 * The second unfolds in steps: first the chips alone, then, with a choice or an attempt, the
 * outcome and the reason, and for a verified deposit the bank evidence too. The chosen chip and
 * outcome live in the shared draft like the typed text, so neither form has state of its own.
 */
import { AttemptForm } from "@/features/finance/kit/attempt/attempt-form";
import { MoneyButton } from "@/features/finance/kit/attempt/send-button";
import { FinanceField } from "@/features/finance/kit/fields/finance-field";
import { Choices } from "@/ui/forms/choices";
import { formatMinorCurrency } from "@/ui/text/money-format";
import { BankEvidenceFields } from "./bank-evidence-fields";
import type { DepositFormProps } from "./use-deposit";

/**
 * These values are the ones that reclassifyAs allows, and checkReclassification branches on them.
 */
const OUTCOMES = [
  { value: "verified_deposit", label: "Verified deposit" },
  { value: "physical_return", label: "Physical return" },
] as const;

/** An authorised loss: cash that neither reached the bank nor came back. */
export function DepositLossForm({ deposit, branch, entries, change, write }: DepositFormProps<"losing">) {
  // The loss is typed in by the user, unlike the reclassification below, whose sum comes from the
  // chosen discrepancy.
  const sum = { amount: entries.discrepancyAmount, currency: deposit.currency, branch };
  return (
    <AttemptForm {...write} action="Deposit action" button={<MoneyButton variant="quiet" label="Record discrepancy" sum={sum} onPress={write.send} />}>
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
export function ReclassificationForm({ deposit, branch, entries, change, write }: DepositFormProps<"reclassifying">) {
  const { discrepancyId } = entries;
  // The first 24 characters of the reason help to tell apart discrepancies of the same amount. The
  // cut text is for the label; the choice goes by id.
  const discrepancies = deposit.discrepancies.map(({ id, amountMinor, reason, reclassification }) => ({
    value: id,
    label: `${formatMinorCurrency(amountMinor, deposit.currency)} · ${reason.slice(0, 24)}`,
    // It is none any more.
    disabled: reclassification !== null,
  }));
  // Pressing the chosen chip again clears the choice: with "a" chosen, "a" gives an empty id and
  // "b" gives "b".
  const choose = (id: string) => change({ discrepancyId: id === discrepancyId ? "" : id });
  const chips = <Choices ground="panel" name="Discrepancy to reclassify" options={discrepancies} selected={discrepancyId} onSelect={choose} />;
  // An attempt keeps the whole form in view. Without that test, clearing the chip would hide the
  // attempt along with the form.
  if (!discrepancyId && !write.form.attempt) return chips;
  // Finds nothing when the draft holds an id that the deposit does not list. The button then gets
  // no sum, and checkReclassification refuses such an id.
  const chosen = deposit.discrepancies.find(({ id }) => id === discrepancyId);
  const sum = chosen && { amount: chosen.amountMinor, currency: deposit.currency, branch };
  // The sum on the button is that of the discrepancy, so this text names the removal it belongs
  // to.
  const about = `Removal ${formatMinorCurrency(deposit.amountMinor, deposit.currency)}`;
  // The evidence fields edit the same draft as those of the credit form, hence the suffix on their
  // labels. A physical return has no use for them.
  return (
    <AttemptForm
      {...write}
      action="Deposit action"
      about={about}
      button={<MoneyButton variant="quiet" label="Request reclassification" sum={sum} onPress={write.send} />}
    >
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
