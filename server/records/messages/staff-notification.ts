import type { InferOutput } from "valibot";
import type { staffNotificationSchema } from "@/contracts/messages/staff-notifications";
import { recordKind } from "@/server/store/record-kind";
import type { Records } from "@/server/store/records";

export type StaffNotification = InferOutput<typeof staffNotificationSchema> & {
  /** Where the money arrived that it tells of: only who sees the payments of that branch reads it. */
  branchId?: string;
};

export const staffNotifications = recordKind<StaffNotification>("staffNotifications");

type News = Pick<StaffNotification, "kind" | "title" | "body"> & Partial<StaffNotification>;

/** Tells the owner and the admins of a gym that something happened. */
export function notifyStaff(records: Records, news: News, now: string): void {
  records.put(staffNotifications, { id: crypto.randomUUID(), link: null, createdAt: now, readAt: null, ...news });
}
