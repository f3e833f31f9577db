/*
 * Serves staff notifications to owners and admins: pages of them, the unread count, and marking
 * one or all as read. A null `readAt` is what makes a notification unread, and it sits on the
 * notification itself, so one reader's mark counts for everybody.
 */
import { isOwnerOrAdmin } from "../calls/call";
import { family } from "../calls/family";
import { newestFirst } from "../records/newest-first";
import type { Records } from "../records/records";
import { type StaffNotification, staffNotifications } from "../records/staff-notifications";

const PAGE = 20;

export const staffNotificationsFamily = family("staffNotifications", {
  list: {
    allow: isOwnerOrAdmin,
    run: ({ records }, { cursor, limit = PAGE }) => {
      // The id goes along with the time, so notifications created at the same moment can be told
      // apart.
      const page = newestFirst(records.all(staffNotifications), ({ createdAt, id }) => ({ at: createdAt, id }), { cursor, limit });
      // Counts unread notifications in all the records, not just on this page.
      return { notifications: page.rows, nextCursor: page.nextCursor, unread: unread(records).length };
    },
  },

  unread: { allow: isOwnerOrAdmin, run: ({ records }) => ({ unread: unread(records).length }) },

  markRead: {
    allow: isOwnerOrAdmin,
    run: ({ records, now }, { notificationId }) => {
      const notification = records.need(staffNotifications, notificationId, "notification not found");
      // Marking again succeeds but keeps the time of the first reading.
      if (notification.readAt === null) records.put(staffNotifications, { ...notification, readAt: now });
      return { ok: true };
    },
  },

  markAllRead: {
    allow: isOwnerOrAdmin,
    run: ({ records, now }) => {
      // Taken before the updates, since afterwards the same query would no longer find these rows.
      const marked = unread(records);
      for (const notification of marked) records.put(staffNotifications, { ...notification, readAt: now });
      return { marked: marked.length };
    },
  },
});

function unread(records: Records): StaffNotification[] {
  return records.where(staffNotifications, { readAt: null });
}
