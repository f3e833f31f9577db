/*
 * Checks how `memberTimeline` merges periods, visits, payments and notes: the day each item shows,
 * the order, the limit and the wording. The small builders fill in just the fields the timeline
 * reads, hence the casts.
 */
import type { LocalPeriod, LocalVisit } from "@/data/local/readers";
import { setGymTimeZone } from "@/ui/text/gym-time-zone";
import type { MemberNote, MemberPaymentPage } from "./member-record";
import { memberTimeline } from "./member-timeline";

const period = (startDate: string, planLabel: string | null = null) =>
  ({ id: startDate, startDate, lastValidDate: "2025-02-05", planKind: "half_yearly", planLabel }) as LocalPeriod;
const visit = (arrivedAt: string) => ({ id: arrivedAt, arrivedAt, admissionBasis: "covered" }) as LocalVisit;
const none = { periods: [], visits: [], payments: null, notes: [] };

// 23:40 UTC on 5 January is 05:10 on 6 January in Kolkata, so both the day and the detail must say
// the 6th.
test("what happened early in the morning has the gym's day, as everywhere on the record", () => {
  const visits = [visit("2025-01-05T23:40:00Z")];
  setGymTimeZone("Asia/Kolkata");
  expect(memberTimeline({ ...none, visits })).toMatchObject([{ day: "6 Jan 2025", meta: "6 Jan 2025 · Covered by a current period" }]);
});

// One payment, one note, five visits and two periods make nine items, so the "Gold" period of July
// 2024 falls off the end. The other period has no label and takes its title from `half_yearly`;
// the payment has no `paymentId` and goes by its report. The times lie around midday, where UTC
// and Kolkata share the date.
test("the eight newest of all kinds, a period at the start of its first day", () => {
  const payment = { reportId: "r", occurredAt: "2025-01-08T10:00:00Z", amountMinor: 25_000, currency: "KWD", status: "pending" };
  const payments = { payments: [payment], nextCursor: null } as unknown as MemberPaymentPage;
  const notes = [{ id: "n", createdAt: "2025-01-07T10:00:00Z", currentRevision: { revisedByDisplayName: null } }] as unknown as MemberNote[];
  const visits = [6, 5, 4, 3, 2].map((day) => visit(`2025-01-0${day}T08:00:00Z`));
  const items = memberTimeline({ periods: [period("2025-01-06"), period("2024-07-06", "Gold")], visits, payments, notes });
  expect(items.map(({ title, meta }) => `${title}: ${meta}`)).toEqual([
    "25: 8 Jan 2025 · pending",
    "Note added: 7 Jan 2025 · Staff",
    "Checked in: 6 Jan 2025 · Covered by a current period",
    "Half Yearly: 6 Jan 2025 → 5 Feb 2025",
    ...[5, 4, 3, 2].map((day) => `Checked in: ${day} Jan 2025 · Covered by a current period`),
  ]);
});
