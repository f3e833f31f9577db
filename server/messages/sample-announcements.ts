import type { SampleGymSeed } from "@/server/calls/gym-seed";
import { SeededRandom } from "@/server/calls/seeded-random";
import { type Announcement, announcementPermissions, announcements, audienceMembers, type DeliveryCounts } from "@/server/records/messages/announcements";

const DAY = 86_400_000;

export function seedSampleAnnouncements(seed: SampleGymSeed): void {
  const { records, random, now, today, staff, branches } = seed;
  const at = (days: number) => new Date(Date.parse(now) + days * DAY).toISOString();
  const announce = (days: number, text: Pick<Announcement, "title" | "body" | "audience"> & Partial<Announcement>, chance = random) => {
    const recipients = { count: audienceMembers(records, text.audience, today).length };
    records.put(announcements, {
      id: chance.id(),
      important: false,
      status: "sent",
      scheduledAt: at(days),
      resolvedAt: at(days),
      createdAt: at(days),
      senderAssignmentId: staff.owner.id,
      recipients,
      readCount: Math.floor(recipients.count * (0.4 + chance.next() * 0.4)),
      ...text,
    });
  };
  const all = audienceMembers(records, { kind: "gym" }, today).length;
  announce(-41, {
    title: "New rowing machines",
    body: `Four new rowing machines stand on the upper floor of ${branches.main.name}. Ask at the desk for a short introduction.`,
    audience: { kind: "branch", branchId: branches.main.id },
  });
  announce(-12, {
    title: "Water supply off on Sunday morning",
    body: "The showers stay closed until noon on Sunday. Training goes on as usual.",
    audience: { kind: "gym" },
    important: true,
    delivery: { push: troubled(all, { pending: 0, skipped: 9, failed: 2 }), email: troubled(all, { pending: 3, skipped: 5, failed: 1 }) },
  });
  const openDay: Parameters<typeof announce>[1] = {
    title: "Open day at the weekend",
    body: "Bring a friend on Saturday.",
    audience: { kind: "gym" },
    status: "cancelled",
    scheduledAt: at(-2),
    resolvedAt: at(-4),
    recipients: null,
    readCount: 0,
  };
  // By a chance of its own, which leaves the other records of the gym as they are.
  announce(-5, openDay, new SeededRandom(5));
  announce(-3, {
    title: "Your membership ends soon",
    body: "Renew at the desk this week and keep your locker.",
    audience: { kind: "expiring", days: 7 },
    senderAssignmentId: staff.admin.id,
  });
  announce(-1, {
    title: "Holiday hours",
    body: "We open from 7 to 12 on the holiday and are back to normal the day after.",
    audience: { kind: "gym" },
    status: "scheduled",
    scheduledAt: at(5),
    resolvedAt: null,
    recipients: null,
    readCount: 0,
  });
  records.put(announcementPermissions, { id: staff.reception.id, canSend: false });
}

/** Some of so many messages did not arrive; a small gym has less trouble. */
function troubled(count: number, trouble: Omit<DeliveryCounts, "sent">): DeliveryCounts {
  const { pending, skipped, failed } = trouble;
  const sent = count - pending - skipped - failed;
  return sent < 0 ? { sent: count, pending: 0, skipped: 0, failed: 0 } : { sent, ...trouble };
}
