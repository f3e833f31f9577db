/*
 * Lets owners and admins list, count and mark the gym's staff notifications. The calls all start
 * from the same filtered inbox, so pages, counts and marks cover what the caller may read and no
 * more. The read mark sits on the notification itself and is therefore shared by everybody who
 * sees it.
 */
import { type GymCall, isOwnerOrAdmin } from "@/server/calls/call";
import { family } from "@/server/calls/family";
import { type StaffNotification, staffNotifications } from "@/server/records/messages/staff-notification";
import { newestFirst } from "@/server/store/newest-first";
import { refuse } from "@/server/store/refusal";
import { PAYMENT_RIGHTS, whereHolds } from "@/server/team/finance-rights";

const PAGE = 20;

export const staffNotificationsFamily = family("staffNotifications", {
  list: {
    allow: isOwnerOrAdmin,
    run: (call, { cursor, limit = PAGE }) => {
      const page = newestFirst(inbox(call), ({ createdAt, id }) => ({ at: createdAt, id }), { cursor, limit });
      // The branch serves the filter and is left out of the answer. The unread count is that of
      // the whole inbox, not of the page.
      return { notifications: page.rows.map(({ branchId: _, ...told }) => told), nextCursor: page.nextCursor, unread: unread(call).length };
    },
  },

  unread: { allow: isOwnerOrAdmin, run: (call) => ({ unread: unread(call).length }) },

  markRead: {
    allow: isOwnerOrAdmin,
    run: (call, { notificationId }) => {
      // A notification that the caller may not read gets the same answer as an unknown id.
      const notification = inbox(call).find(({ id }) => id === notificationId) ?? refuse(404, "notification not found");
      // A second marking keeps the time of the first.
      if (notification.readAt === null) call.records.put(staffNotifications, { ...notification, readAt: call.now });
      return { ok: true };
    },
  },

  markAllRead: {
    allow: isOwnerOrAdmin,
    run: (call) => {
      const marked = unread(call);
      for (const notification of marked) call.records.put(staffNotifications, { ...notification, readAt: call.now });
      return { marked: marked.length };
    },
  },
});

/** What the caller may read of the gym's notifications. */
function inbox(call: GymCall): StaffNotification[] {
  const seesPaymentsAt = whereHolds(call, PAYMENT_RIGHTS);
  // Notifications without a branch are shown to whoever may call; those with one need a payment
  // right there.
  return call.records.all(staffNotifications).filter(({ branchId }) => branchId === undefined || seesPaymentsAt({ branchId }));
}

function unread(call: GymCall): StaffNotification[] {
  return inbox(call).filter(({ readAt }) => readAt === null);
}
