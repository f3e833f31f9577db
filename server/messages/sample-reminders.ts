/*
 * Makes up the reminder settings of a sample gym, two consents and a row of reminders with
 * different outcomes, written straight to the records. Each outcome gets a day in the past and
 * then a reachable member who suits its kind. Members, periods and invoices are read for that, so
 * they have to be there first.
 */
import type { SampleGymSeed } from "@/server/calls/gym-seed";
import { daysAgo } from "@/server/calls/sample-times";
import { members } from "@/server/records/members/member";
import { type MembershipPeriod, membershipPeriods } from "@/server/records/members/membership-period";
import { isReachable, messageConsents, type Reminder, reminderSettings, reminders } from "@/server/records/messages/reminders";
import { duesToAskFor } from "@/server/records/payments/dues";
import { invoices } from "@/server/records/payments/invoices";
import { addDays, type BusinessDate, businessDateAt } from "@/server/store/business-dates";

/**
 * Used for the stored setting and for the search of a member alike, so that the sample reminders
 * agree with the setting.
 */
const DAYS_BEFORE = 3;

/**
 * The position decides the age, from the oldest to the newest. The queued ones have to stay at the
 * end, or old reminders would seem to be waiting still.
 */
const OUTCOMES: readonly Pick<Reminder, "kind" | "status" | "attempts" | "lastError">[] = [
  { kind: "renewal_due", status: "sent", attempts: 1, lastError: null },
  { kind: "renewal_due", status: "sent", attempts: 2, lastError: null },
  { kind: "renewal_due", status: "skipped", attempts: 0, lastError: null },
  { kind: "payment_due", status: "sent", attempts: 1, lastError: null },
  { kind: "renewal_due", status: "failed", attempts: 3, lastError: "The number is not on WhatsApp." },
  { kind: "payment_due", status: "queued", attempts: 2, lastError: "The messaging service did not answer." },
  { kind: "renewal_due", status: "queued", attempts: 0, lastError: null },
];

/** Reminders of the last two weeks, the waiting ones last. */
export function seedSampleReminders(seed: SampleGymSeed): void {
  const { records, random, gym, now } = seed;
  records.put(reminderSettings, { id: "current", enabled: true, renewalDaysBefore: DAYS_BEFORE, paymentReminders: true, updatedAt: daysAgo(now, 60) });
  // One member wants no offers; another agreed to them for a number that is no longer theirs.
  const [, , declining, moved] = records.all(members);
  // The consent keeps a phone other than the member's, which getConsent answers with
  // "phone_changed". Without a phone the reason would be "no_phone", so such a member is passed
  // over.
  if (moved?.phone) records.put(messageConsents, { id: moved.id, optedInAt: daysAgo(now, 90), optedOutAt: null, phone: "+919800000000" });
  if (declining) records.put(messageConsents, { id: declining.id, optedInAt: null, optedOutAt: daysAgo(now, 30), phone: declining.phone });
  OUTCOMES.forEach((outcome, index) => {
    // Two days apart: with seven outcomes the first is 14 days old and the last 2.
    const createdAt = daysAgo(now, (OUTCOMES.length - index) * 2);
    // The day is taken in the gym's timezone. A reminder made there on the 10th looks for a
    // membership that ends on the 13th.
    const endsOn = addDays(businessDateAt(createdAt, gym.timezone), DAYS_BEFORE);
    const memberId = outcome.kind === "payment_due" ? owingMember(seed, createdAt) : endingMember(seed, endsOn);
    // Where no member suits, the outcome is left out.
    if (memberId) records.put(reminders, { id: random.id(), memberId, ...outcome, createdAt, updatedAt: createdAt });
  });
}

/** A member whose membership ended on that day or, in a small gym, soon after it. */
function endingMember({ records }: SampleGymSeed, date: BusinessDate): string | undefined {
  const ending = records.all(membershipPeriods).filter(({ memberId, lastValidDate }) => lastValidDate >= date && isReachable(records, memberId));
  // Finds the earliest end among those left; of equal ones the first stays. The initial undefined
  // matters: without it, reduce throws on an empty list.
  return ending.reduce<MembershipPeriod | undefined>((next, period) => (next && next.lastValidDate <= period.lastValidDate ? next : period), undefined)
    ?.memberId;
}

function owingMember({ records }: SampleGymSeed, at: string): string | undefined {
  const billed = records.all(invoices).filter(({ memberId, issuedAt }) => issuedAt < at && isReachable(records, memberId));
  // Prefers the last billed member who still owes. If nobody does, the last one billed is taken,
  // and a queued payment reminder for them is then listed as skipped.
  return (billed.findLast(({ memberId }) => duesToAskFor(records, memberId).length > 0) ?? billed.at(-1))?.memberId;
}
