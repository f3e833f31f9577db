/*
 * Checks how typed dates and times become instants, with the gym's zone set and without it, and
 * which texts are refused.
 */
import { setGymTimeZone } from "@/ui/text/gym-time-zone";
import { parseMoneyAt, requireMoneyAt } from "./money-at";

// Kolkata is 5:30 ahead of UTC, so 14:30 there is 09:00. New York is five hours behind in
// November, so 14:30:59 becomes 19:30:59. In the Date constructor month 10 is November.
test.each([
  { rule: "the gym's clocks decide, not the phone's", text: "2026-11-19 14:30", zone: "Asia/Kolkata", iso: "2026-11-19T09:00:00.000Z" },
  { rule: "a T and seconds may be there", text: " 2026-11-19T14:30:59 ", zone: "America/New_York", iso: "2026-11-19T19:30:59.000Z" },
  { rule: "a leap day is a day", text: "2028-02-29 00:00", zone: "UTC", iso: "2028-02-29T00:00:00.000Z" },
  { rule: "without the gym's zone the phone's own stands in", text: "2026-11-19 14:30", zone: undefined, iso: new Date(2026, 10, 19, 14, 30).toISOString() },
  { rule: "no text is no time", text: "  ", zone: "UTC", iso: null },
])("$rule", ({ text, zone, iso }) => {
  // The zone is shared module state that outlives a test, so each case sets its own.
  setGymTimeZone(zone);
  expect(parseMoneyAt(text)).toEqual({ ok: true, iso });
});

// These cover a missing time, days and months that do not exist, a year below 100, values past the
// end of the clock, and wrong spacing, digits or suffix.
test.each([
  "2026-11-19",
  "2027-02-29 10:00",
  "2026-02-30 10:00",
  "2026-13-01 10:00",
  "0099-01-01 10:00",
  "2026-11-19 24:00",
  "2026-11-19 10:60",
  "2026-11-19 10:00:60",
  "2026-11-19 9:30",
  "2026-11-19  10:00",
  "2026-11-19 10:00Z",
])("%j is refused, with and without a zone", (text) => {
  for (const zone of ["Asia/Kolkata", undefined]) {
    setGymTimeZone(zone);
    expect(parseMoneyAt(text)).toEqual({ ok: false });
  }
});

test("a form that needs the time asks for it, whether it is missing or wrong", () => {
  const asked = { error: "Enter the money date and time, e.g. 2026-11-19 14:30.", iso: null };
  // No zone is set first because neither text gets far enough to need one.
  expect([requireMoneyAt("", "money date and time"), requireMoneyAt("2026-11-19", "money date and time")]).toEqual([asked, asked]);
  setGymTimeZone("UTC");
  expect(requireMoneyAt("2026-11-19 14:30", "money date and time")).toEqual({ error: null, iso: "2026-11-19T14:30:00.000Z" });
});
