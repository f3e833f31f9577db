/*
 * Converts reminder settings to a form draft and back to the edits made in it, and words the rows
 * of the reminder list. Days are text in a draft and a number in the settings, so comparisons are
 * made between texts. Nothing here keeps state or sends anything.
 */
import type { ApiClient } from "@/api/staff-api";
import { whatsappReminderKindCopy } from "@/features/members/messages/whatsapp-copy";
import { formatDayOf } from "@/ui/text/display-dates";
import type { StatusTone } from "@/ui/theme/theme";

type Settings = { enabled: boolean; renewalDaysBefore: number; paymentReminders: boolean };

/**
 * `days` stays as typed, so an empty or half-finished number can be held until it is checked.
 */
export type ReminderDraft = { enabled: boolean; days: string; paymentReminders: boolean };

export function reminderDraftFrom({ enabled, renewalDaysBefore, paymentReminders }: Settings): ReminderDraft {
  return { enabled, days: String(renewalDaysBefore), paymentReminders };
}

/** What was touched. All else follows the settings in force, so that no save brings an old value back. */
export function editsOf(draft: ReminderDraft, settings: Settings): Partial<ReminderDraft> {
  const { enabled, days, paymentReminders } = reminderDraftFrom(settings);
  // An untouched field is left out altogether, not set to undefined, so the result can be spread
  // over newer settings without wiping them. Days are compared untrimmed here: "7 " against 7 is
  // an edit, though `hasReminderChange` sees no change in it.
  return {
    ...(draft.enabled !== enabled && { enabled: draft.enabled }),
    ...(draft.days !== days && { days: draft.days }),
    ...(draft.paymentReminders !== paymentReminders && { paymentReminders: draft.paymentReminders }),
  };
}

/** "07" against 7 counts as a change. */
export function hasReminderChange({ enabled, days, paymentReminders }: ReminderDraft, settings: Settings): boolean {
  return enabled !== settings.enabled || paymentReminders !== settings.paymentReminders || days.trim() !== String(settings.renewalDaysBefore);
}

export const whatsappUnclearCopy = "May have been saved — reload to confirm.";

/**
 * Derived from the client's own return type, so it follows the API without a second definition.
 */
export type Reminder = Awaited<ReturnType<ApiClient["whatsappReminders"]["listReminders"]>>["reminders"][number];

/** What was sent, on which day and, while it waits after a failure, which attempt comes next. */
export function reminderDetail({ kind, createdAt, status, attempts }: Pick<Reminder, "kind" | "createdAt" | "status" | "attempts">): string {
  // `attempts` counts the tries already made: a queued reminder with 2 shows "attempt 3", one with
  // 0 shows nothing. A reminder in another status shows no attempt either.
  const attempt = status === "queued" && attempts > 0 ? ` · attempt ${attempts + 1}` : "";
  return `${whatsappReminderKindCopy(kind)} · ${formatDayOf(createdAt)}${attempt}`;
}

export function reminderStatusPill(status: string): { label: string; tone: StatusTone } {
  if (status === "sent") return { label: "Sent", tone: "success" };
  if (status === "failed") return { label: "Failed", tone: "danger" };
  // A status not named here also reads "Queued", since the parameter is a plain string.
  return { label: status === "skipped" ? "Skipped" : "Queued", tone: "neutral" };
}
