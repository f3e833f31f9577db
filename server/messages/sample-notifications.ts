import type { SampleGymSeed } from "@/server/calls/gym-seed";
import { notifyStaff, staffNotifications } from "@/server/records/messages/staff-notifications";
import { staffName } from "@/server/records/team/staff-names";
import { newestFirst } from "@/server/store/newest-first";

const SAMPLE_INBOX = 45;
const SAMPLE_UNREAD = 5;

/** An inbox of some pages with a few unread messages; payments have told theirs already. */
export function seedSampleNotifications({ records, random, staff, now }: SampleGymSeed): void {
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
