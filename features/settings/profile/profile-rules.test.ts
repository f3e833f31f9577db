/*
 * Pins down the rules for the gym's name and timezone: what may be saved, and which sentence a
 * refusal or a past change is told in. The expected sentences are written out in full, so a change
 * of wording has to be made here as well.
 */
import { setGymTimeZone } from "@/ui/text/gym-time-zone";
import { businessTimezoneFailureCopy, formatTimezoneLastChanged, isTimezoneSaveEnabled, settingsWriteFailureCopy, validateBusinessName } from "./profile-rules";

// Checks run on the trimmed text. " Harbour " therefore equals the current name, and 120 letters
// with a space on either side pass although the raw text has 122 characters.
test.each([
  { text: " Harbour ", check: { ok: false, error: "Enter a different name before saving." } },
  { text: "   ", check: { ok: false, error: "Enter a gym name." } },
  { text: ` ${"n".repeat(120)} `, check: { ok: true, name: "n".repeat(120) } },
  { text: "n".repeat(121), check: { ok: false, error: "Keep the name within 120 characters." } },
])("the name $text", ({ text, check }) => expect(validateBusinessName(text, "Harbour")).toEqual(check));

// The first case fails because trimming leaves the current zone, the second because nothing is
// left, and the third for want of the confirmation alone.
test.each([
  { timezone: " Asia/Kolkata ", confirmed: true, enabled: false },
  { timezone: " ", confirmed: true, enabled: false },
  { timezone: "Europe/Oslo", confirmed: false, enabled: false },
  { timezone: " Europe/Oslo", confirmed: true, enabled: true },
])("the zone '$timezone', confirmed $confirmed", ({ enabled, ...form }) => expect(isTimezoneSaveEnabled({ ...form, current: "Asia/Kolkata" })).toBe(enabled));

// The errors come in three shapes on purpose: an HTTP status, a code, and the `TypeError` of a
// failed fetch.
test.each([
  { error: { status: 401 }, says: "Your staff session ended. Sign in again to continue." },
  { error: { code: "CONFLICT" }, says: "This setting changed since the page loaded. Reload and try again." },
  { error: { status: 422 }, says: "The change was refused. Check the fields and try again." },
  { error: new TypeError("Failed to fetch"), says: "Needs internet. Connect to the internet and try again." },
])("a refusal with $error", ({ error, says }) => expect(settingsWriteFailureCopy(error)).toBe(says));

test("a time zone has sentences of its own for three refusals only", () => {
  // The last two kinds must give null, because the caller falls back to the general sentences on
  // null.
  const kinds = ["invalid", "forbidden", "conflict", "unauthorized", "no-answer"] as const;
  expect(kinds.map((kind) => businessTimezoneFailureCopy(kind) !== null)).toEqual([true, true, true, false, false]);
});

test("the last change names the day at the gym, and somebody who left in general words", () => {
  setGymTimeZone("Asia/Kolkata");
  // 23:30 UTC on 7 March is 05:00 on 8 March in Kolkata, five and a half hours ahead, so the
  // sentence must say 8 Mar.
  const change = { oldTimezone: "Asia/Kolkata", newTimezone: "Europe/Oslo", changedAt: "2031-03-07T23:30:00.000Z", changedByDisplayName: null };
  expect(formatTimezoneLastChanged(change)).toBe("Last changed by A former staff member on 8 Mar 2031: Asia/Kolkata → Europe/Oslo.");
});
