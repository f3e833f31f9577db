/*
 * Shows how a gym collects payments and lets the owner switch the posting of Razorpay payments.
 * Cash and manual UPI are fixed rows without a control. The switch keeps no draft and needs no
 * Save button: its state is derived from the collection mode passed in, and a press asks
 * usePaymentCollection for the opposite at once.
 */
import { SettingRow } from "@/features/settings/setting-row";
import { OutcomeLine } from "@/ui/blocks/outcome-line";
import { Panel } from "@/ui/blocks/panel";
import { Pill } from "@/ui/blocks/status-chip";
import { CheckRow } from "@/ui/forms/check-row";
import { Note } from "@/ui/text/note";
import { alwaysOnPaymentWays, paymentCollectionNotes, paymentCollectionWay, razorpayNotEnabledCopy, razorpaySwitchOn } from "./payment-way-rules";
import { type PaymentWaysPanelProps, usePaymentCollection } from "./use-payment-collection";

export function PaymentWaysPanel(props: PaymentWaysPanelProps) {
  const { mode, canEdit, razorpayAvailable } = props.collection;
  const { busy, status, switchRazorpay } = usePaymentCollection(props);
  const on = razorpaySwitchOn(mode);
  // Missing rights go before a missing service, so somebody who cannot edit reads the owner note
  // even where Razorpay is unavailable. Both cases also disable the switch, which therefore has
  // its reason written below it.
  const note = !canEdit ? "Only the gym owner can change this." : razorpayAvailable ? null : razorpayNotEnabledCopy;
  return (
    <Panel
      title="How payments are collected"
      info={["Cash and manual UPI are always on. Razorpay is an optional extra through your own account.", ...paymentCollectionNotes]}
    >
      {alwaysOnPaymentWays.map(({ key, label, place }) => (
        <SettingRow key={key} title={label} detail={place} pill={<Pill label="Always on" tone="success" />} />
      ))}
      <SettingRow
        title={paymentCollectionWay("razorpay").label}
        detail={on ? "Posts captured payments" : "Kept for review"}
        pill={<Pill label={on ? "On" : "Off"} tone={on ? "success" : "neutral"} />}
      />
      <CheckRow
        label="Post captured payments automatically"
        checked={on}
        disabled={busy || !canEdit || !razorpayAvailable}
        onPress={() => switchRazorpay(!on)}
      />
      {note ? <Note kind="caption" text={note} /> : null}
      <OutcomeLine {...status} />
    </Panel>
  );
}
