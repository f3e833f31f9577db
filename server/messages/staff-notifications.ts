import { type GymCall, isOwnerOrAdmin } from "@/server/calls/call";
import { family } from "@/server/calls/family";
import type { SampleGymSeed } from "@/server/calls/gym-seed";
import { notifyStaff, type StaffNotification, staffNotifications } from "@/server/records/messages/staff-notifications";
import { staffName } from "@/server/records/team/staff-names";
import { newestFirst } from "@/server/store/newest-first";
import { refuse } from "@/server/store/refusal";
import { PAYMENT_RIGHTS, whereHolds } from "@/server/team/finance-rights";

const PAGE = 20;

export const staffNotificationsFamily = family(
  "staffNotifications",
  {
    list: {
      allow: isOwnerOrAdmin,
      run: (call, { cursor, limit = PAGE }) => {
        const page = newestFirst(inbox(call), ({ createdAt, id }) => ({ at: createdAt, id }), { cursor, limit });
        return { notifications: page.rows.map(({ branchId: _, ...told }) => told), nextCursor: page.nextCursor, unread: unread(call).length };
      },
    },

    unread: { allow: isOwnerOrAdmin, run: (call) => ({ unread: unread(call).length }) },

    markRead: {
      allow: isOwnerOrAdmin,
      run: (call, { notificationId }) => {
        const notification = inbox(call).find(({ id }) => id === notificationId) ?? refuse(404, "notification not found");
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
  },
  { seedSampleGym: seedSampleNotifications },
);

/** What the caller may read of the gym's notifications. */
function inbox(call: GymCall): StaffNotification[] {
  const seesPaymentsAt = whereHolds(call, PAYMENT_RIGHTS);
  return call.records.all(staffNotifications).filter(({ branchId }) => branchId === undefined || seesPaymentsAt({ branchId }));
}

function unread(call: GymCall): StaffNotification[] {
  return inbox(call).filter(({ readAt }) => readAt === null);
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
