/*
 * Shows one removal and the forms that account for it: credit, correction, loss and
 * reclassification. useDeposit gives the shared draft, a write for each form and the name of the
 * held write, if there is one. While a write is held, its form stands alone under the record;
 * otherwise a table of conditions decides form by form.
 */
import type { CashDeposit, CashSession } from "@/features/finance/cash/cash-records";
import { RecordCard } from "@/features/finance/cash/record-card";
import type { CashContext } from "@/features/finance/cash/use-cash-write";
import type { FormHost } from "@/features/finance/kit/attempt/attempt-form";
import { statusLabel, statusTone } from "@/features/finance/kit/money-words";
import { RecordRow } from "@/features/finance/kit/records/record-row";
import { formatMinorCurrency } from "@/ui/text/money-format";
import { DepositCorrectionForm, DepositCreditForm } from "./deposit-credit-form";
import { DepositLossForm, ReclassificationForm } from "./deposit-loss-forms";
import { standingVerification } from "./deposit-rules";
import { ReclassificationRequests } from "./reclassification-requests";
import { useDeposit } from "./use-deposit";
import { useReclassificationRequests } from "./use-reclassification-requests";

type DepositCardProps = FormHost & {
  context: CashContext;
  session: CashSession;
  deposit: CashDeposit;
  /**
   * Opens the credit and correction forms, while canDecide opens the loss and reclassification
   * forms and the requests. Neither implies the other.
   */
  canVerify: boolean;
  canDecide: boolean;
};

/** One removal of cash for the bank, until every part of it is accounted for. */
export function DepositCard({ context, session, deposit, canVerify, canDecide, ...host }: DepositCardProps) {
  // The forms and the conditions for showing them read begun, whereas the record line above them
  // reads deposit. Keep the two apart when adding a field.
  const { begun, entries, change, held, verifying, correcting, losing, reclassifying } = useDeposit({ context, deposit, sessionId: session.id, host });
  const requests = useReclassificationRequests(context.businessId, deposit.removalMovementId, host);
  const money = (amountMinor: number) => formatMinorCurrency(amountMinor, deposit.currency);
  const record = (
    <RecordRow
      title={`Removal ${money(deposit.amountMinor)}`}
      meta={`Verified ${money(deposit.verifiedAmountMinor)} · returned ${money(deposit.returnedAmountMinor)} · discrepancy ${money(deposit.discrepancyAmountMinor)}`}
      status={statusLabel(deposit.state)}
      statusTone={statusTone(deposit.state)}
    />
  );
  // The branch name travels with the draft because the forms put it into the sum on their buttons.
  const form = { deposit: begun, branch: session.branch.name, entries, change };
  // A refusal stays in view although there may be nothing left to verify or correct.
  const offers = {
    verifying: canVerify && (begun.outstandingAmountMinor > 0 || verifying.form.failure !== null),
    correcting: canVerify && (standingVerification(begun) !== undefined || correcting.form.failure !== null),
    losing: canDecide,
    reclassifying: canDecide && begun.discrepancies.length > 0,
  };
  // The name in held is a key of offers, so it picks exactly one form. With held at "losing", that
  // form shows even if canDecide has become false, and the other three are hidden although their
  // own conditions may be met.
  const shows = (write: keyof typeof offers) => (held ? held === write : offers[write]);
  // The requests give way as well while a write is held, even for somebody who may decide.
  return (
    <RecordCard record={record}>
      {shows("verifying") ? <DepositCreditForm {...form} write={verifying} sessionCurrency={session.currency} /> : null}
      {shows("correcting") ? <DepositCorrectionForm {...form} write={correcting} /> : null}
      {shows("losing") ? <DepositLossForm {...form} write={losing} /> : null}
      {shows("reclassifying") ? <ReclassificationForm {...form} write={reclassifying} /> : null}
      {canDecide && !held ? <ReclassificationRequests requests={requests} currency={deposit.currency} /> : null}
    </RecordCard>
  );
}
