/*
 * Draws two forms of a deposit: one verifies a credit at the bank, the other retires a credit
 * already verified. Both edit the shared draft through change and send through the write they are
 * given; they keep no state and check nothing themselves. The sum on the button is typed by the
 * user for a credit, but taken from the standing verification for a correction.
 */
import { AttemptForm } from "@/features/finance/kit/attempt/attempt-form";
import { MoneyButton } from "@/features/finance/kit/attempt/send-button";
import { FinanceField } from "@/features/finance/kit/fields/finance-field";
import { GroupHeading } from "@/ui/text/group-heading";
import { formatMinorCurrency } from "@/ui/text/money-format";
import { Note } from "@/ui/text/note";
import { BankEvidenceFields } from "./bank-evidence-fields";
import { standingVerification } from "./deposit-rules";
import type { DepositFormProps } from "./use-deposit";

/** What arrived at the bank of one removal, or of a part of it. */
export function DepositCreditForm({ deposit, branch, entries, change, write, sessionCurrency }: DepositFormProps<"verifying"> & { sessionCurrency: string }) {
  // Rupees get their sign; another currency is shown by its code, so "USD" stays "USD".
  const symbol = sessionCurrency === "INR" ? "₹" : sessionCurrency;
  const outstanding = formatMinorCurrency(deposit.outstandingAmountMinor, deposit.currency);
  // This amount is the text as typed, so it may be empty or not yet a number.
  const sum = { amount: entries.verifiedAmount, currency: deposit.currency, branch };
  // The label tells the limit but does not enforce it; the comparison is made in
  // validateDepositVerify.
  return (
    <AttemptForm {...write} action="Deposit action" button={<MoneyButton label="Verify bank credit" sum={sum} onPress={write.send} />}>
      <FinanceField
        label={`Verified (credited) amount (${symbol}, at most ${outstanding} outstanding)`}
        keyboard="decimal-pad"
        value={entries.verifiedAmount}
        onChangeText={(verifiedAmount) => change({ verifiedAmount })}
      />
      <FinanceField
        label="Credited at (date and time, optional)"
        hint="Phone time · leave blank if you only know the date"
        dateForm="YYYY-MM-DD HH:MM"
        placeholder="2026-11-16 14:30"
        value={entries.creditedAt}
        onChangeText={(creditedAt) => change({ creditedAt })}
      />
      <BankEvidenceFields entries={entries} change={change} />
    </AttemptForm>
  );
}

/** Retires a bank credit that was recorded in error. */
export function DepositCorrectionForm({ deposit, branch, entries, change, write }: DepositFormProps<"correcting">) {
  // May be undefined while the form is still in view after a refusal. The caption then goes, and
  // the reason field stays.
  const standing = standingVerification(deposit);
  // Passes undefined on when nothing stands, so the button gets no sum. Otherwise the amount is a
  // number in minor units, not typed text.
  const sum = standing && { amount: standing.amountMinor, currency: deposit.currency, branch };
  return (
    <AttemptForm {...write} action="Deposit action" button={<MoneyButton variant="quiet" label="Correct bank verification" sum={sum} onPress={write.send} />}>
      <GroupHeading text="Correct bank verification" />
      {standing ? (
        <Note
          kind="caption"
          text={`Retires ${formatMinorCurrency(standing.amountMinor, deposit.currency)} (${standing.bankTransactionReference}); history is kept.`}
        />
      ) : null}
      <FinanceField
        label="Correction reason"
        maxLength={500}
        value={entries.correctionReason}
        onChangeText={(correctionReason) => change({ correctionReason })}
      />
    </AttemptForm>
  );
}
