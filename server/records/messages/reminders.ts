import type { InferOutput } from "valibot";
import type { whatsappReminderItemOutput, whatsappReminderSettingsUpdateOutput } from "@/contracts/messages/whatsapp-reminders";
import { recordKind } from "@/server/store/record-kind";

export type ReminderSettings = InferOutput<typeof whatsappReminderSettingsUpdateOutput> & { id: "current" };

/** A member's word on promotional messages (the id is the member's). Without a record the member agrees. */
export type MessageConsent = {
  id: string;
  optedInAt: string | null;
  optedOutAt: string | null;
  /** The number for which it was given; another number needs it anew. */
  phone: string | null;
};

export type Reminder = Omit<InferOutput<typeof whatsappReminderItemOutput>, "memberName">;

export const reminderSettings = recordKind<ReminderSettings>("reminderSettings");
export const messageConsents = recordKind<MessageConsent>("messageConsents");
export const reminders = recordKind<Reminder>("reminders");
