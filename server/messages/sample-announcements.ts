/*
 * Fills a sample gym with announcements by making the staff calls as they would have been made on
 * earlier days, from the oldest to the newest. Read counts and delivery figures, which those calls
 * don't bring, are put onto the stored records afterwards. A second function, run for a day's
 * seed, sees to it that an announcement is still waiting for its time.
 */
import type { DaySeed, SampleGymSeed } from "@/server/calls/gym-seed";
import { daysAgo } from "@/server/calls/sample-times";
import type { StaffCalls } from "@/server/calls/staff-calls";
import { type Announcement, announcements, type DeliveryCounts } from "@/server/records/messages/announcement";

type Text = Parameters<StaffCalls["announcements"]["send"]>[0];

export function seedSampleAnnouncements({ as, records, random, now, staff, branches }: SampleGymSeed): void {
  const { owner, admin } = staff;
  // Binds the calls to a person and a past moment, so that the same call can be made for different
  // days.
  const announcementsOf = (days: number, by = owner) => as(by, daysAgo(now, days)).announcements;
  // Members read and get messages elsewhere.
  const send = (days: number, text: Text, { by = owner, delivery }: { by?: typeof owner } & Pick<Announcement, "delivery"> = {}) => {
    // The answer of send is used for its id alone; the whole record is read back because the put
    // below replaces it.
    const sent = records.get(announcements, announcementsOf(days, by).send(text).id) as Announcement;
    // The share of readers starts at 0.4 and grows with the random number: at 0.5 it is 0.6, so 50
    // recipients give 30 readers. Rounding down keeps the count whole, and no recipients give 0.
    records.put(announcements, { ...sent, readCount: Math.floor((sent.recipients?.count ?? 0) * (0.4 + random.next() * 0.4)), delivery });
  };
  send(41, {
    title: "New rowing machines",
    body: `Four new rowing machines stand on the upper floor of ${branches.main.name}. Ask at the desk for a short introduction.`,
    audience: { kind: "branch", branchId: branches.main.id },
  });
  const waterSupply = {
    title: "Water supply off on Sunday morning",
    body: "The showers stay closed until noon on Sunday. Training goes on as usual.",
    audience: { kind: "gym" },
    important: true,
  } as const;
  // The delivery figures have to add up to the number of recipients, which is needed before the
  // sending. So the preview asks for the same audience at the same moment.
  const all = announcementsOf(12).preview({ audience: waterSupply.audience }).recipientCount;
  const delivery = { push: troubled(all, { pending: 0, skipped: 9, failed: 2 }), email: troubled(all, { pending: 3, skipped: 5, failed: 1 }) };
  send(12, waterSupply, { delivery });
  const openDay = { title: "Open day at the weekend", body: "Bring a friend on Saturday.", audience: { kind: "gym" }, scheduledAt: daysAgo(now, 2) } as const;
  // The inner call runs first: sent five days ago for a time two days ago, then cancelled four
  // days ago, while it was still waiting.
  announcementsOf(4).cancel({ announcementId: announcementsOf(5).send(openDay).id });
  const renewal = { title: "Your membership ends soon", body: "Renew at the desk this week and keep your locker." };
  send(3, { ...renewal, audience: { kind: "expiring", days: 7 } }, { by: admin });
  announcementsOf(1).setPermission({ assignmentId: staff.reception.id, canSend: false });
}

const NEWS = [
  { title: "Holiday hours", body: "We open from 7 to 12 on the holiday and are back to normal the day after." },
  { title: "The upper floor is cleaned", body: "On Sunday evening the upper floor closes an hour earlier." },
  { title: "New class on Thursdays", body: "Stretching for everybody, at half past six in the evening. Bring a towel." },
] as const;

/** One announcement always waits for its time, also tomorrow. */
export function scheduleAnnouncement({ as, records, now, staff }: DaySeed): void {
  const known = records.all(announcements);
  // A negative number of days lies ahead, so this is a day from now. An announcement due sooner
  // doesn't count, and its successor is made before it goes out.
  if (known.some(({ status, scheduledAt }) => status === "scheduled" && scheduledAt > daysAgo(now, -1))) return;
  // The texts take turns by the number of known announcements: with 4 known, 4 % 3 is 1, the
  // second text.
  const news = NEWS[known.length % NEWS.length] ?? NEWS[0];
  as(staff.owner, now).announcements.send({ ...news, audience: { kind: "gym" }, scheduledAt: daysAgo(now, -5) });
}

/** Some of so many messages did not arrive; a small gym has less trouble. */
function troubled(count: number, trouble: Omit<DeliveryCounts, "sent">): DeliveryCounts {
  const { pending, skipped, failed } = trouble;
  // With 100 messages, 9 skipped and 2 failed, 89 are sent. With 8 the result would be -3, so all
  // 8 count as sent. Either way the four figures add up to the count.
  const sent = count - pending - skipped - failed;
  return sent < 0 ? { sent: count, pending: 0, skipped: 0, failed: 0 } : { sent, ...trouble };
}
