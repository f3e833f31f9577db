/*
 * Fills the announcement list with three sent announcements and one that still waits, then stores
 * that reception may not send. The local announce function writes records directly, with dates
 * counted in days from now, so that they can lie in the past. It supplies the values of a sent
 * announcement, and a caller overrides what differs.
 */
import type { SampleGymSeed } from "@/server/calls/gym-seed";
import { type Announcement, announcementPermissions, announcements, audienceMembers } from "@/server/records/announcements";

const DAY = 86_400_000;

export function seedSampleAnnouncements(seed: SampleGymSeed): void {
  const { records, random, now, today, staff, branches } = seed;
  // Negative days lie in the past: -41 is 41 times 24 hours before now, at the same time of day in
  // UTC.
  const at = (days: number) => new Date(Date.parse(now) + days * DAY).toISOString();
  // The text is spread last, so whatever a caller passes replaces the default of the same name.
  // The read count falls between 40 and 80 per cent of the recipients: with 50 recipients and a
  // random 0.5 it is 50 * 0.6 = 30.
  const announce = (days: number, text: Pick<Announcement, "title" | "body" | "audience"> & Partial<Announcement>) => {
    const reached = audienceMembers(records, text.audience, today);
    const recipients = { count: reached.length, withEmail: reached.filter(({ email }) => email !== null).length };
    records.put(announcements, {
      id: random.id(),
      important: false,
      status: "sent",
      scheduledAt: at(days),
      resolvedAt: at(days),
      createdAt: at(days),
      senderAssignmentId: staff.owner.id,
      recipients,
      readCount: Math.floor(recipients.count * (0.4 + random.next() * 0.4)),
      ...text,
    });
  };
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
  });
  announce(-3, {
    title: "Your membership ends soon",
    body: "Renew at the desk this week and keep your locker.",
    audience: { kind: "expiring", days: 7 },
    senderAssignmentId: staff.admin.id,
  });
  // Written yesterday and due in five days. Nothing has gone out yet, so the resolved time,
  // recipients and read count that announce fills in must be overridden here.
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
  // The permission has the id of the staff assignment, so there is one record for each assignment.
  records.put(announcementPermissions, { id: staff.reception.id, canSend: false });
}
