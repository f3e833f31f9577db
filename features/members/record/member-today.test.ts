/*
 * Pins down the rules behind the panel for today: which visit decides presence, when entry counts
 * as allowed, and what the line below says. Each table row is one case, and the times are chosen
 * close to midnight in Kolkata, five and a half hours ahead of UTC.
 */
import { setGymTimeZone } from "@/ui/text/gym-time-zone";
import { decideEntry, decidePresence, footingNote } from "./member-today";

/**
 * Checked out at the moment of arrival: the rules ask whether a check-out is there, not when it
 * was.
 */
const done = (arrivedAt: string) => ({ arrivedAt, checkedOutAt: arrivedAt });
const open = { arrivedAt: "2025-01-02T06:00:00Z", checkedOutAt: null };

// All are asked about 6 January. 23:40 UTC on the 5th is 05:10 on the 6th in Kolkata and counts;
// 19:00 UTC on the 6th is already 00:30 on the 7th and does not.
test.each([
  { rule: "an open visit of an earlier day counts before one of today", visits: [done("2025-01-06T05:00:00Z"), open], caption: "In the gym now" },
  {
    rule: "whoever was checked out on this phone has left",
    visits: [{ ...done("2025-01-06T05:00:00Z"), isCheckOutWaiting: true }],
    caption: "Checked out · waits to be sent",
  },
  { rule: "a visit before the UTC day began is one of today", visits: [done("2025-01-05T23:40:00Z")], caption: "Visited today" },
  { rule: "a visit after the gym's midnight is not one of today", visits: [done("2025-01-06T19:00:00Z")], caption: "Not checked in" },
])("$rule", ({ visits, caption }) => expect(decidePresence(visits, "2025-01-06", "Asia/Kolkata").caption).toBe(caption));

// `allowed` alone is not enough: an unknown state stays unconfirmed, and an archived member is
// kept out even when paid.
test.each([
  [null, "active", "—", "Entry not checked", "text"],
  [{ state: "unknown", allowed: true }, "active", "Not evaluated", "Entry not confirmed", "text"],
  [{ state: "grace", allowed: true }, "active", "Grace", "Entry allowed now", "success"],
  [{ state: "paid", allowed: true }, "archived", "Paid", "Entry not allowed", "text"],
  [{ state: "expired", allowed: false }, "active", "Expired", "Entry not allowed", "text"],
] as const)("an entitlement of %j of a member who is %s", (entitlement, status, value, caption, tone) =>
  expect(decideEntry(entitlement, status)).toEqual({ value, caption, tone }),
);

// 18:29:59.999 UTC is the last millisecond of 31 January in Kolkata. The payment is mentioned in
// grace alone, and missing parts leave no stray separator.
test.each([
  { state: "paid", paymentStatus: "paid", validUntil: "2025-01-31T18:29:59.999Z", note: "Valid until 31 Jan 2025" },
  { state: "grace", paymentStatus: "due", validUntil: "2025-01-31T18:29:59.999Z", note: "Valid until 31 Jan 2025 · Payment due" },
  { state: "grace", paymentStatus: "unknown", validUntil: null, note: "Payment not confirmed" },
  { state: "unknown", paymentStatus: "unknown", validUntil: null, note: "" },
] as const)("below an entry of $state stands: $note", ({ note, ...entitlement }) => {
  // `footingNote` takes no zone, unlike `decidePresence`, so the gym's zone has to be set before
  // the call.
  setGymTimeZone("Asia/Kolkata");
  expect(footingNote(entitlement)).toBe(note);
});
