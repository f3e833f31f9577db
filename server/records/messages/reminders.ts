import { recordKind } from "@/server/store/record-kind";

export type ReminderSettings = { id: "current"; enabled: boolean; renewalDaysBefore: number; paymentReminders: boolean; updatedAt: string };

/** A member's word on promotional messages (the id is the member's). Without a record the member agrees. */
export type MessageConsent = {
  id: string;
  optedInAt: string | null;
  optedOutAt: string | null;
  /** The number for which it was given; another number needs it anew. */
  phone: string | null;
};

export type Reminder = {
  id: string;
  memberId: string;
  kind: "renewal_due" | "payment_due";
  status: "queued" | "sent" | "failed" | "skipped";
  attempts: number;
  lastError: string | null;
  createdAt: string;
  updatedAt: string;
};

export const reminderSettings = recordKind<ReminderSettings>("reminderSettings");
export const messageConsents = recordKind<MessageConsent>("messageConsents");
export const reminders = recordKind<Reminder>("reminders");
