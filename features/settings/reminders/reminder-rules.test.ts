import { hasReminderChange, reminderDetail, validateRenewalDaysBefore } from "./reminder-rules";

const RANGE = "Enter 0 to 30 days.";
const WHOLE = "Days must be a whole number.";

test.each([
  ["0", 0],
  [" 30 ", 30],
  ["007", 7],
  ["31", RANGE],
  ["  ", RANGE],
  ["3.5", WHOLE],
  ["-1", WHOLE],
])("the days '%s' are %s", (text, outcome) => {
  const check = validateRenewalDaysBefore(text);
  expect(check.ok ? check.days : check.error).toBe(outcome);
});

test("another way to write the same days counts as a change", () => {
  const settings = { enabled: true, renewalDaysBefore: 7, paymentReminders: false };
  expect(["7 ", "07"].map((days) => hasReminderChange({ enabled: true, days, paymentReminders: false }, settings))).toEqual([false, true]);
});

test.each([
  { status: "queued" as const, attempts: 2, ends: "21 Dec 2031 · attempt 3" },
  { status: "queued" as const, attempts: 0, ends: "21 Dec 2031" },
  { status: "failed" as const, attempts: 3, ends: "21 Dec 2031" },
])("a reminder that is $status after $attempts tries", ({ ends, ...reminder }) => {
  expect(reminderDetail({ ...reminder, kind: "payment_due", createdAt: "2031-12-21T23:59:00.000Z" })).toBe(`Payment due · ${ends}`);
});
