/*
 * Checks when a typed number of days counts as a change, and how a reminder's detail line ends.
 */
import { setGymTimeZone } from "@/ui/text/gym-time-zone";
import { hasReminderChange, reminderDetail } from "./reminder-rules";

test("another way to write the same days counts as a change", () => {
  const settings = { enabled: true, renewalDaysBefore: 7, paymentReminders: false };
  // "7 " is trimmed to "7" and matches, whereas "07" stays a different text although it is the
  // same number.
  expect(["7 ", "07"].map((days) => hasReminderChange({ enabled: true, days, paymentReminders: false }, settings))).toEqual([false, true]);
});

test.each([
  { status: "queued" as const, attempts: 2, ends: "22 Dec 2031 · attempt 3" },
  { status: "queued" as const, attempts: 0, ends: "22 Dec 2031" },
  { status: "failed" as const, attempts: 3, ends: "22 Dec 2031" },
])("a reminder that is $status after $attempts tries", ({ ends, ...reminder }) => {
  setGymTimeZone("Asia/Kolkata");
  // 23:59 UTC on 21 December is 05:29 on the 22nd in Kolkata.
  expect(reminderDetail({ ...reminder, kind: "payment_due", createdAt: "2031-12-21T23:59:00.000Z" })).toBe(`Payment due · ${ends}`);
});
