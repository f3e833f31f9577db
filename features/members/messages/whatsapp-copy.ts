/*
 * Turns consent, reminder and settings values into the words that staff read, and checks the
 * number of days they type for renewals. The functions keep no state, and the days check returns
 * its error as a value instead of throwing. Several take plain strings and end in a fallback, so a
 * new server code compiles without a change here and gets the fallback wording.
 */
import type { FailureKind } from "@/api/read-failure";
import type { ApiClient } from "@/api/staff-api";
import { WHATSAPP_RENEWAL_DAYS_MAX, WHATSAPP_RENEWAL_DAYS_MIN } from "@/contracts/messages/reminder-limits";
import { formatDayOf } from "@/ui/text/display-dates";

/**
 * The types below are taken from the API client, so a change of its shapes shows up here at
 * compile time.
 */
type Reminders = ApiClient["whatsappReminders"];
type Reminder = Awaited<ReturnType<Reminders["listReminders"]>>["reminders"][number];
type ReminderSettings = Parameters<Reminders["updateSettings"]>[0];

export const WHATSAPP_OFF_NOTE =
  "Sending is off until the gym connects its WhatsApp Business account. Toggles and consent are recorded now, but no message leaves the server.";
export const WHATSAPP_RECONSENT_NOTE = "Phone changed — confirm their promotional consent";
export const WHATSAPP_NO_PHONE_NOTE = "Add a phone number to send WhatsApp reminders";
export const WHATSAPP_ESSENTIAL_NOTE =
  "Renewal and payment reminders are essential and always sent while reminders are switched on. Opting out stops offers and promotions only.";

/**
 * Null means that there is nothing to tell, both for a missing reason and for one not handled
 * here, such as "other".
 */
export function whatsappReconsentNote(reason: string | null | undefined): string | null {
  if (reason === "no_phone") return WHATSAPP_NO_PHONE_NOTE;
  return reason === "phone_changed" ? WHATSAPP_RECONSENT_NOTE : null;
}

/** The same sentence for every reason. */
export const whatsappClearConsentErrorCopy = (_reason?: unknown) => "Could not save the WhatsApp consent.";

export function validateRenewalDaysBefore(text: string): { ok: true; days: number } | { ok: false; error: string } {
  const typed = text.trim();
  const outside = { ok: false, error: `Enter ${WHATSAPP_RENEWAL_DAYS_MIN} to ${WHATSAPP_RENEWAL_DAYS_MAX} days.` } as const;
  // Number("") is 0, so without this line an empty field would be accepted as zero days.
  if (!typed) return outside;
  // Number would also accept "1e1" as 10 or "-1"; only plain digits get past this line.
  if (!/^[0-9]+$/.test(typed)) return { ok: false, error: "Days must be a whole number." };
  const days = Number(typed);
  // Both limits are allowed: "30" passes and "31" is refused. Leading zeros do no harm, so "007"
  // gives 7.
  return days >= WHATSAPP_RENEWAL_DAYS_MIN && days <= WHATSAPP_RENEWAL_DAYS_MAX ? { ok: true, days } : outside;
}

export function whatsappSettingsSavedCopy({ enabled, renewalDaysBefore, paymentReminders }: ReminderSettings): string {
  const onOff = (on: boolean) => (on ? "on" : "off");
  return `WhatsApp settings saved: Reminders ${onOff(enabled)}, renewal ${renewalDaysBefore}d before, payment ${onOff(paymentReminders)}.`;
}

/**
 * Only a missing right and a conflict have their own advice; the other kinds share the last
 * sentence.
 */
export function whatsappFailureCopy(kind: FailureKind): string {
  if (kind === "forbidden") return "Only the gym owner or an admin can change this.";
  return kind === "conflict" ? "Changed since you opened it — reload and retry." : "Could not save. Check the connection and retry.";
}

/**
 * Any kind other than "renewal_due" reads as a payment.
 */
export const whatsappReminderKindCopy = (kind: string) => (kind === "renewal_due" ? "Renewal due" : "Payment due");

export function whatsappReminderStatusCopy(status: string): string {
  switch (status) {
    case "sent":
      return "Sent";
    case "failed":
      return "Failed — will not retry";
    case "skipped":
      return "Skipped (no longer eligible)";
    // Covers "queued" and also any status not named above.
    default:
      return "Queued";
  }
}

export function whatsappConsentSavedCopy(optedIn: boolean): string {
  return optedIn ? "Recorded: this member agrees to promotional WhatsApp messages again." : "Recorded: this member opted out of promotional WhatsApp messages.";
}

/**
 * The label states how things stand now, not what a press would do.
 */
export function consentToggleLabels(optedIn: boolean): { label: string; detail: string } {
  return optedIn
    ? {
        label: "Receives promotional messages",
        detail: "Offers and promotions only. Renewal and payment reminders always send while reminders are on.",
      }
    : {
        label: "Opted out of promotional messages",
        detail: "Offers and promotions stop. Renewal and payment reminders still send while reminders are on.",
      };
}

/** One reminder as one line, with the day of its making. */
export function formatReminderLine({ memberName, kind, status, attempts, createdAt }: Omit<Reminder, "id" | "memberId" | "lastError" | "updatedAt">): string {
  // The count holds the attempts already made, so 2 is shown as "(attempt 3)". With 0 nothing is
  // added, and a reminder that is no longer queued has no next attempt to name.
  const attempt = status === "queued" && attempts > 0 ? ` (attempt ${attempts + 1})` : "";
  return [memberName, whatsappReminderKindCopy(kind), whatsappReminderStatusCopy(status) + attempt, formatDayOf(createdAt)].join(" · ");
}
