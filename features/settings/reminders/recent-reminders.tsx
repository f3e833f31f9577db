import { SettingRow } from "@/features/settings/setting-row";
import { Pill } from "@/ui/blocks/status-chip";
import { ThemedText } from "@/ui/text/themed-text";
import { reminderDetail, reminderStatusPill } from "./reminder-rules";
import { useRecentReminders } from "./use-reminder-settings";

/** Nothing until they are there, and nothing when they cannot be read. */
export function RecentReminders({ businessId }: { businessId: string }) {
  const recent = useRecentReminders(businessId);
  if (recent.status !== "ready") return null;
  if (recent.data.length === 0) {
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
      {recent.data.map((reminder) => (
        <SettingRow key={reminder.id} title={reminder.memberName} detail={reminderDetail(reminder)} pill={<Pill {...reminderStatusPill(reminder.status)} />} />
      ))}
    </>
  );
}
