/*
 * Lists reminders in the order given, one row each with the member's name, a detail line and a
 * status pill. The texts and pill colours come from the reminder rules.
 */
import { SettingRow } from "@/features/settings/setting-row";
import { Pill } from "@/ui/blocks/status-chip";
import { ThemedText } from "@/ui/text/themed-text";
import { type Reminder, reminderDetail, reminderStatusPill } from "./reminder-rules";

export function RecentReminders({ reminders }: { reminders: readonly Reminder[] }) {
  // An empty list shows one muted sentence and leaves out the heading.
  if (reminders.length === 0) {
    return (
      <ThemedText kind="body" tone="muted">
        No reminders queued yet.
      </ThemedText>
    );
  }
  return (
    <>
      <ThemedText kind="label" strong>
        Recent reminders
      </ThemedText>
      {reminders.map((reminder) => (
        <SettingRow key={reminder.id} title={reminder.memberName} detail={reminderDetail(reminder)} pill={<Pill {...reminderStatusPill(reminder.status)} />} />
      ))}
    </>
  );
}
