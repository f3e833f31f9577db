/*
 * Pins the parts of the WhatsApp wording that depend on a rule: the limits for days, the attempt
 * number, the gym's calendar day and the null for an unrecognised reason.
 */
import { setGymTimeZone } from "@/ui/text/gym-time-zone";
import { formatReminderLine, validateRenewalDaysBefore, whatsappReconsentNote, whatsappSettingsSavedCopy } from "./whatsapp-copy";

// Sign and decimal point fail as not whole before the range is looked at, while a blank gets the
// range message.
test.each([
  ["007", { ok: true, days: 7 }],
  ["30", { ok: true, days: 30 }],
  ["-1", { ok: false, error: "Days must be a whole number." }],
  ["2.5", { ok: false, error: "Days must be a whole number." }],
  ["31", { ok: false, error: "Enter 0 to 30 days." }],
  ["  ", { ok: false, error: "Enter 0 to 30 days." }],
])("%j days before the end: %j", (text, result) => expect(validateRenewalDaysBefore(text)).toEqual(result));

test("a waiting reminder names its next attempt, a failed one none", () => {
  // The zone decides the day: 20:00 UTC on 5 March is already 01:30 on 6 March in Kolkata.
  setGymTimeZone("Asia/Kolkata");
  const reminder = { memberName: "Asha", kind: "renewal_due" as const, attempts: 2, createdAt: "2031-03-05T20:00:00.000Z" };
  expect(formatReminderLine({ ...reminder, status: "queued" })).toBe("Asha · Renewal due · Queued (attempt 3) · 6 Mar 2031");
  expect(formatReminderLine({ ...reminder, status: "failed" })).toBe("Asha · Renewal due · Failed — will not retry · 6 Mar 2031");
});

test("what was saved is said in full, and a reason without words gives none", () => {
  expect(whatsappSettingsSavedCopy({ enabled: true, renewalDaysBefore: 3, paymentReminders: false })).toBe(
    "WhatsApp settings saved: Reminders on, renewal 3d before, payment off.",
  );
  expect(whatsappReconsentNote("other")).toBeNull();
});
