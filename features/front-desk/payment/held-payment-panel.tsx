/*
 * Shows member and amount of a payment report whose outcome is unknown, and leads to the record
 * screen. It sends and clears nothing itself; the button passes on the gym's id, not the attempt.
 */
import { useRouter } from "expo-router";
import { ActionButton } from "@/ui/blocks/action-button";
import { Panel } from "@/ui/blocks/panel";
import { Row } from "@/ui/blocks/row";
import { formatAmountMinor } from "@/ui/forms/payment-amount";
import { Note } from "@/ui/text/note";
import type { PaymentAttempt } from "./payment-submission";

/** Leads to the form, which offers the same request again. */
export function HeldPaymentPanel({ businessId, payment }: { businessId: string; payment: PaymentAttempt }) {
  const router = useRouter();
  // The summary travels with the attempt, so both rows show what was reported without looking the
  // member up again.
  const { memberLabel, amountMinor, currency } = payment.summary;
  return (
    <Panel title="Unconfirmed payment">
      <Note text="It may or may not have been saved. Open it to send the same report again." />
      <Row label="Member" value={memberLabel} />
      <Row label="Reported amount" value={formatAmountMinor(amountMinor, currency)} />
      <ActionButton label="Open payment report" onPress={() => router.push({ pathname: "/staff/live/payments/record", params: { businessId } })} />
    </Panel>
  );
}
