import { isOwnerOrAdmin } from "@/server/calls/call";
import { family } from "@/server/calls/family";
import type { SampleGymSeed } from "@/server/calls/gym-seed";
import { notifyStaff, type StaffNotification, staffNotifications } from "@/server/records/messages/staff-notifications";
import { staffName } from "@/server/records/team/staff-names";
import { newestFirst } from "@/server/store/newest-first";
import type { Records } from "@/server/store/records";

const PAGE = 20;

export const staffNotificationsFamily = family(
  "staffNotifications",
  {
    list: {
      allow: isOwnerOrAdmin,
      run: ({ records }, { cursor, limit = PAGE }) => {
        const page = newestFirst(records.all(staffNotifications), ({ createdAt, id }) => ({ at: createdAt, id }), { cursor, limit });
        return { notifications: page.rows, nextCursor: page.nextCursor, unread: unread(records).length };
      },
    },

    unread: { allow: isOwnerOrAdmin, run: ({ records }) => ({ unread: unread(records).length }) },

    markRead: {
      allow: isOwnerOrAdmin,
      run: ({ records, now }, { notificationId }) => {
        const notification = records.need(staffNotifications, notificationId, "notification not found");
        if (notification.readAt === null) records.put(staffNotifications, { ...notification, readAt: now });
        return { ok: true };
      },
    },

    markAllRead: {
      allow: isOwnerOrAdmin,
      run: ({ records, now }) => {
        const marked = unread(records);
        for (const notification of marked) records.put(staffNotifications, { ...notification, readAt: now });
        return { marked: marked.length };
      },
    },
  },
  { seedSampleGym: seedSampleNotifications },
);

function unread(records: Records): StaffNotification[] {
  return records.where(staffNotifications, { readAt: null });
}

const SAMPLE_INBOX = 45;
const SAMPLE_UNREAD = 5;

/** An inbox of some pages with a few unread messages; payments have told theirs already. */
function seedSampleNotifications({ records, random, staff, now }: SampleGymSeed): void {
  const answeredAt = new Date(Date.parse(now) - 2 * 3_600_000).toISOString();
  notifyStaff(
    records,
    { id: random.id(), kind: "support_answered", title: "Support answered", body: "Your question about receipts has an answer." },
    answeredAt,
  );
  const { rows } = newestFirst(records.all(staffNotifications), ({ createdAt, id }) => ({ at: createdAt, id }), { limit: Number.POSITIVE_INFINITY });
  for (const notification of rows.slice(SAMPLE_INBOX)) records.remove(staffNotifications, notification.id);
  for (const notification of rows.slice(SAMPLE_UNREAD, SAMPLE_INBOX)) records.put(staffNotifications, { ...notification, readAt: now });
  const joined = {
    id: random.id(),
    kind: "staff_joined" as const,
    title: "New staff member",
    body: `${staffName(records, staff.visiting)} joined as reception.`,
  };
  notifyStaff(records, { ...joined, readAt: now }, staff.visiting.startsAt);
}
