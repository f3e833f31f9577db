/*
 * Fills a sample gym with reminder settings and one reminder for each entry of `OUTCOMES`, sent to
 * randomly picked active members who have a phone number.
 */
import { members } from "../records/members";
import { type Reminder, reminderSettings, reminders } from "../records/reminders";
import type { SampleGymSeed } from "../seeds/gym-seed";

const DAY = 86_400_000;

/**
 * The order is the timeline, oldest first, so the queued entries must stay at the end.
 */
const OUTCOMES: readonly Pick<Reminder, "status" | "attempts" | "lastError">[] = [
  { status: "sent", attempts: 1, lastError: null },
  { status: "sent", attempts: 2, lastError: null },
  { status: "skipped", attempts: 0, lastError: null },
  { status: "sent", attempts: 1, lastError: null },
  { status: "failed", attempts: 3, lastError: "The number is not on WhatsApp." },
  { status: "queued", attempts: 1, lastError: "The messaging service did not answer." },
  { status: "queued", attempts: 0, lastError: null },
];

/** Reminders of the last two weeks, the waiting ones last. */
export function seedSampleReminders({ records, random, now }: SampleGymSeed): void {
  const at = (days: number) => new Date(Date.parse(now) - days * DAY).toISOString();
  records.put(reminderSettings, { id: "current", enabled: true, renewalDaysBefore: 3, paymentReminders: true, updatedAt: at(60) });
  const reachable = records.where(members, { status: "active" }).filter(({ phone }) => phone !== null);
  // The settings are already stored by now, so a gym with nobody to reach still has them.
  if (reachable.length === 0) return;
  OUTCOMES.forEach((outcome, index) => {
    // Reminders lie two days apart: the first of the seven is 14 days old, the last 2.
    const createdAt = at((OUTCOMES.length - index) * 2);
    // Indexes 2 and 5 become payment reminders, the rest renewals.
    const kind = index % 3 === 2 ? "payment_due" : "renewal_due";
    records.put(reminders, { id: random.id(), memberId: random.pick(reachable).id, kind, ...outcome, createdAt, updatedAt: createdAt });
  });
}
