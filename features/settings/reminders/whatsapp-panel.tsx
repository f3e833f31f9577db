/*
 * Shows the WhatsApp reminder settings as one panel: two toggles, a day count and one save button
 * for all three. The toggles and the field hold nothing themselves; they send patches to the draft
 * of useReminderSettings, and only its save sends them on. The recent reminders come from a read
 * of their own and are added below once that read is ready.
 */
import { WHATSAPP_ESSENTIAL_NOTE, WHATSAPP_OFF_NOTE } from "@/features/members/messages/whatsapp-copy";
import { ActionButton } from "@/ui/blocks/action-button";
import { OutcomeLine } from "@/ui/blocks/outcome-line";
import { Panel } from "@/ui/blocks/panel";
import { CheckRow } from "@/ui/forms/check-row";
import { Field } from "@/ui/forms/field";
import { useAwaited } from "@/ui/loading/in-order";
import type { AsyncState } from "@/ui/loading/use-async";
import { RecentReminders } from "./recent-reminders";
import type { Reminder } from "./reminder-rules";
import { type ReminderSettingsProps, useReminderSettings } from "./use-reminder-settings";

/**
 * Shown as the panel's info; readers who cannot manage the settings get one more sentence, added
 * where the panel is drawn.
 */
const NOTES = [
  WHATSAPP_OFF_NOTE,
  WHATSAPP_ESSENTIAL_NOTE,
  "Members agree to promotional messages through the gym policy. Record an opt-out on a member record to stop offers and promotions for them; renewal and payment reminders still send.",
  "Make sure your membership terms tell members they will receive WhatsApp messages and how to opt out of promotions.",
  "Toggles and the day count are saved together.",
];

/**
 * The list arrives with its loading state, so the settings can be drawn before it is ready or when
 * it fails.
 */
type WhatsappPanelProps = ReminderSettingsProps & { recent: AsyncState<readonly Reminder[]> };

export function WhatsappPanel({ recent, ...props }: WhatsappPanelProps) {
  // This is the saved day count, while draft.days is what is being typed. With 7 saved and 3
  // typed, the field shows 3 and the hint still says "7 now".
  const { canManage, renewalDaysBefore } = props.settings;
  const { busy, status, draft, change, hasChanged, save } = useReminderSettings(props);
  useAwaited(recent.status === "loading");
  // One lock for both toggles, the field and the button, so the draft cannot change while it is
  // being saved.
  const isLocked = busy || !canManage;
  return (
    <Panel title="WhatsApp reminders" info={canManage ? NOTES : [...NOTES, "Only the gym owner or an admin can change these."]}>
      <CheckRow label="Renewal reminders" checked={draft.enabled} disabled={isLocked} onPress={() => change({ enabled: !draft.enabled })} />
      <CheckRow
        label="Payment reminders"
        checked={draft.paymentReminders}
        disabled={isLocked}
        onPress={() => change({ paymentReminders: !draft.paymentReminders })}
      />
      <Field
        label="Days before expiry"
        value={draft.days}
        onChangeText={(days) => change({ days })}
        editable={!isLocked}
        keyboardType="number-pad"
        hint={`Days before expiry · ${renewalDaysBefore} now`}
      />
      <ActionButton label={busy ? "Saving…" : "Save reminders"} disabled={isLocked || !hasChanged} onPress={save} />
      <OutcomeLine {...status} />
      {recent.status === "ready" ? <RecentReminders reminders={recent.data} /> : null}
    </Panel>
  );
}
