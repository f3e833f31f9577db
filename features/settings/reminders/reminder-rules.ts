import type { ApiClient } from "@/api/staff-api";
import { formatDay } from "@/ui/text/display-dates";
import type { StatusTone } from "@/ui/theme/theme";

export const WHATSAPP_OFF_NOTE =
  "Sending is off until the gym connects its WhatsApp Business account. Toggles and consent are recorded now, but no message leaves the server.";
export const WHATSAPP_ESSENTIAL_NOTE =
  "Renewal and payment reminders are essential and always sent while reminders are switched on. Opting out stops offers and promotions only.";

export const WHATSAPP_RENEWAL_DAYS_MIN = 0;
export const WHATSAPP_RENEWAL_DAYS_MAX = 30;

/** How long before its end a membership is called to mind. */
export function validateRenewalDaysBefore(text: string): { ok: true; days: number } | { ok: false; error: string } {
  const typed = text.trim();
  const outside = { ok: false, error: `Enter ${WHATSAPP_RENEWAL_DAYS_MIN} to ${WHATSAPP_RENEWAL_DAYS_MAX} days.` } as const;
  if (!typed) return outside;
  if (!/^\d+$/.test(typed)) return { ok: false, error: "Days must be a whole number." };
  const days = Number(typed);
  return days >= WHATSAPP_RENEWAL_DAYS_MIN && days <= WHATSAPP_RENEWAL_DAYS_MAX ? { ok: true, days } : outside;
}

type Settings = { enabled: boolean; renewalDaysBefore: number; paymentReminders: boolean };

export type ReminderDraft = { enabled: boolean; days: string; paymentReminders: boolean };

/** "07" against 7 counts as a change. */
export function hasReminderChange({ enabled, days, paymentReminders }: ReminderDraft, settings: Settings): boolean {
  return enabled !== settings.enabled || paymentReminders !== settings.paymentReminders || days.trim() !== String(settings.renewalDaysBefore);
}

export function whatsappSettingsSavedCopy({ enabled, renewalDaysBefore, paymentReminders }: Settings): string {
  const parts = [`Reminders ${enabled ? "on" : "off"}`, `renewal ${renewalDaysBefore}d before`, `payment ${paymentReminders ? "on" : "off"}`];
  return `WhatsApp settings saved: ${parts.join(", ")}.`;
}

export const whatsappUnclearCopy = "May have been saved — reload to confirm.";

export function whatsappFailureCopy(status: number | null): string {
  if (status === 403) return "Only the gym owner or an admin can change this.";
  return status === 409 ? "Changed since you opened it — reload and retry." : "Could not save. Check the connection and retry.";
}

export function whatsappReminderKindCopy(kind: string): string {
  return kind === "renewal_due" ? "Renewal due" : "Payment due";
}

export type Reminder = Awaited<ReturnType<ApiClient["whatsappReminders"]["listReminders"]>>["reminders"][number];

/** What was sent, on which day in UTC and, while it waits after a failure, which attempt comes next. */
export function reminderDetail({ kind, createdAt, status, attempts }: Pick<Reminder, "kind" | "createdAt" | "status" | "attempts">): string {
  const attempt = status === "queued" && attempts > 0 ? ` · attempt ${attempts + 1}` : "";
  return `${whatsappReminderKindCopy(kind)} · ${formatDay(createdAt)}${attempt}`;
}

export function reminderStatusPill(status: string): { label: string; tone: StatusTone } {
  if (status === "sent") return { label: "Sent", tone: "success" };
  if (status === "failed") return { label: "Failed", tone: "danger" };
  return { label: status === "skipped" ? "Skipped" : "Queued", tone: "neutral" };
}
