/*
 * Gives the staff inbox of a sample gym its content and keeps it in shape. Seeding adds two
 * notifications that don't come from payments; the daily tidying leaves the newest unread as they
 * are, marks older ones as read and removes old payment notifications.
 */
import type { DaySeed, SampleGymSeed } from "@/server/calls/gym-seed";
import { daysAgo } from "@/server/calls/sample-times";
import { notifyStaff, staffNotifications } from "@/server/records/messages/staff-notification";
import { staffName } from "@/server/records/team/staff-names";
import { newestFirst } from "@/server/store/newest-first";

/**
 * A position, not a hard size: from here on payment notifications are removed, while other kinds
 * stay however old they are.
 */
const INBOX = 45;
const UNREAD = 5;

/** Payments have told theirs already. */
export function seedSampleNotifications({ records, staff, now }: SampleGymSeed): void {
  const joined = `${staffName(records, staff.visiting)} joined as reception.`;
  notifyStaff(records, { kind: "staff_joined", title: "New staff member", body: joined }, staff.visiting.startsAt);
  notifyStaff(records, { kind: "support_answered", title: "Support answered", body: "Your question about receipts has an answer." }, daysAgo(now, 0.1));
}

/** An inbox of some pages with a few unread messages. */
export function tidyInbox({ records, now }: DaySeed): void {
  const { rows } = newestFirst(records.all(staffNotifications), ({ createdAt, id }) => ({ at: createdAt, id }), { limit: Number.POSITIVE_INFINITY });
  // The slice shifts the index by 5, so position 45 is reached at index 40.
  for (const [index, notification] of rows.slice(UNREAD).entries()) {
    const isOld = index + UNREAD >= INBOX && notification.kind.startsWith("payment_");
    if (isOld) records.remove(staffNotifications, notification.id);
    else if (!notification.readAt) records.put(staffNotifications, { ...notification, readAt: now });
  }
}
