import type { InferOutput } from "valibot";
import type { whatsappReminderItemOutput, whatsappReminderSettingsUpdateOutput } from "@/contracts/messages/whatsapp-reminders";
import { members } from "@/server/records/members/member";
import { recordKind } from "@/server/store/record-kind";
import type { Records } from "@/server/store/records";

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

/** Nobody is reminded who has left the gym or whose number it doesn't know. */
export function isReachable(records: Records, memberId: string): boolean {
  const member = records.get(members, memberId);
  return member?.status === "active" && member.phone !== null;
}
