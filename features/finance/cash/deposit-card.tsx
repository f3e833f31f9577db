/*
 * Draws one removal with its amounts and state, and below it the forms that the user may use on
 * it. useDeposit supplies one draft and four writes, one for each form, and the reclassification
 * requests come from a hook of their own. A held attempt replaces all the forms with a panel, so
 * no other action can be begun from this card meanwhile. Otherwise permissions, remaining amounts
 * and earlier refusals decide which forms appear.
 */
import type { FormHost } from "@/features/finance/kit/attempt-form";
import { AttemptPanel } from "@/features/finance/kit/attempt-panel";
import { useBusinessApi } from "@/features/finance/kit/business-api";
import { BusinessApiUnavailable } from "@/features/finance/kit/business-api-unavailable";
import { statusLabel, statusTone } from "@/features/finance/kit/money-words";
import { RecordRow } from "@/features/finance/kit/record-row";
import { formatMinorCurrency } from "@/ui/text/money-format";
import type { CashDeposit } from "./cash-records";
import { DepositCorrectionForm, DepositCreditForm } from "./deposit-credit-form";
import { DepositLossForm, ReclassificationForm } from "./deposit-loss-forms";
import { standingVerification } from "./deposit-rules";
import { ReclassificationRequests } from "./reclassification-requests";
import { RecordCard } from "./record-card";
import type { CashContext } from "./use-cash-write";
import { useDeposit } from "./use-deposit";
import { useReclassificationRequests } from "./use-reclassification-requests";

/**
 * Whatever belongs to FormHost is gathered by the rest parameter and handed to both hooks
 * together.
 */
type DepositCardProps = FormHost & {
  context: CashContext;
  sessionId: string;
  deposit: CashDeposit;
  sessionCurrency: string;
  canVerify: boolean;
  canDecide: boolean;
};

/** One removal of cash for the bank, until every part of it is accounted for. */
export function DepositCard({ context, sessionId, deposit, sessionCurrency, canVerify, canDecide, ...host }: DepositCardProps) {
  const api = useBusinessApi(context.businessId);
  const { entries, change, held, verifying, correcting, losing, reclassifying } = useDeposit({ context, deposit, sessionId, host });
  // Called before the return for a missing api, because React needs the same hooks in the same
  // order on each render.
  const requests = useReclassificationRequests(context.businessId, deposit.removalMovementId, host);
  if (!api) return <BusinessApiUnavailable what="Deposit" />;
  // Amounts on the card use the deposit's currency; the session's goes to the credit form alone.
  const money = (amountMinor: number) => formatMinorCurrency(amountMinor, deposit.currency);
  const record = (
    <RecordRow
      title={`Removal ${money(deposit.amountMinor)}`}
      meta={`Verified ${money(deposit.verifiedAmountMinor)} · returned ${money(deposit.returnedAmountMinor)} · discrepancy ${money(deposit.discrepancyAmountMinor)}`}
      status={statusLabel(deposit.state)}
      statusTone={statusTone(deposit.state)}
    />
  );
  // The record stays above the panel, so it remains plain which removal the unconfirmed attempt
  // belongs to.
  if (held) {
    return (
      <RecordCard record={record}>
        <AttemptPanel title="Deposit action — not confirmed as saved" {...held} />
      </RecordCard>
    );
  }
  // The same entries and setter go to each form; what sets the forms apart is the write.
  const form = { deposit, entries, change };
  // A refusal stays in view although there may be nothing left to verify or correct.
  const verifies = canVerify && (deposit.outstandingAmountMinor > 0 || verifying.form.failure !== null);
  // The outstanding amount plays no part here: a removal with 0 outstanding can still be corrected
  // while a verification stands.
  const corrects = canVerify && (standingVerification(deposit) !== undefined || correcting.form.failure !== null);
  return (
    <RecordCard record={record}>
      {verifies ? <DepositCreditForm {...form} write={verifying} sessionCurrency={sessionCurrency} /> : null}
      {corrects ? <DepositCorrectionForm {...form} write={correcting} /> : null}
      {canDecide ? <DepositLossForm {...form} write={losing} /> : null}
      {canDecide && deposit.discrepancies.length > 0 ? <ReclassificationForm {...form} write={reclassifying} /> : null}
      {canDecide ? <ReclassificationRequests requests={requests} currency={deposit.currency} /> : null}
    </RecordCard>
  );
}
