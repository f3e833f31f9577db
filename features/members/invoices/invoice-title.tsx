/*
 * Sets a text chosen by the caller beside a chip with the invoice's payment state; the panel
 * passes the bare reference, the period block adds whether the invoice is active or voided.
 */
import { memberInvoicePaymentState, memberPaymentStateLabels, memberPaymentStateTones } from "@/features/members/member-money";
import type { MemberInvoice } from "@/features/members/record/member-record";
import { StatusChip } from "@/ui/blocks/status-chip";
import { Share, WrapRow } from "@/ui/blocks/wrap-row";
import { ThemedText } from "@/ui/text/themed-text";

/** An invoice's name with what of it is paid. */
export function InvoiceTitle({ invoice, text }: { invoice: MemberInvoice; text: string }) {
  // One state picks both label and tone, so the two cannot disagree.
  const state = memberInvoicePaymentState(invoice);
  return (
    <WrapRow align="center">
      <Share>
        <ThemedText kind="body" strong>
          {text}
        </ThemedText>
      </Share>
      <StatusChip label={memberPaymentStateLabels[state]} tone={memberPaymentStateTones[state]} />
    </WrapRow>
  );
}
