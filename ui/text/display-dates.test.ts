/*
 * Pins down the texts in which dates, hours and instants are shown, mostly as tables of input and
 * expected text. The last table covers the chart helpers, whose `formatDay` gets another name here
 * because both modules export one. The gym's time zone is state that the tests share, so their
 * order matters where no zone is named.
 */
import { calendarDateMs, formatDay as formatChartDay } from "./chart-format";
import { formatDateTime, formatDay, formatDayOf, formatDayShort, formatHour, formatTime } from "./display-dates";
import { setGymTimeZone } from "./gym-time-zone";

test.each([
  { rule: "a business date", text: "2024-03-05", day: "5 Mar 2024", short: "5 Mar" },
  { rule: "an instant shows the date as written, whatever the zone", text: "2024-03-05T23:30:00Z", day: "5 Mar 2024", short: "5 Mar" },
  { rule: "a text without a date stays", text: "yesterday", day: "yesterday", short: "yesterday" },
  { rule: "nothing", text: null, day: "—", short: "—" },
  { rule: "an empty text", text: "", day: "—", short: "—" },
])("$rule", ({ text, day, short }) => expect([formatDay(text), formatDayShort(text)]).toEqual([day, short]));

// Hours wrap around the day: 24 counts as 0, and -1 as 23, which is 11 pm.
test.each([
  { hour: 0, text: "12 am" },
  { hour: 12, text: "12 pm" },
  { hour: 13, text: "1 pm" },
  { hour: 24, text: "12 am" },
  { hour: -1, text: "11 pm" },
])("hour $hour is $text", ({ hour, text }) => expect(formatHour(hour)).toBe(text));

// Asia/Kolkata is 5:30 ahead of UTC: 04:30 becomes 10:00, and 18:30 becomes midnight of the next
// day, so the date has to be read after the shift.
test.each([
  { rule: "the gym's wall clock", instant: "2024-03-05T04:30:00Z", time: "10:00 am", both: "5 Mar 2024, 10:00 am" },
  { rule: "midnight is 12 am of the gym's next day", instant: "2024-03-05T18:30:00Z", time: "12:00 am", both: "6 Mar 2024, 12:00 am" },
  { rule: "milliseconds are an instant too", instant: Date.UTC(2024, 11, 31, 6, 35), time: "12:05 pm", both: "31 Dec 2024, 12:05 pm" },
  { rule: "a text that is no instant", instant: "soon", time: "—", both: "—" },
  { rule: "nothing", instant: undefined, time: "—", both: "—" },
])("$rule", ({ instant, time, both }) => {
  expect([formatTime(instant, "Asia/Kolkata"), formatDateTime(instant, "Asia/Kolkata")]).toEqual([time, both]);
  // The date is what stands before the comma; "—" has none and is compared whole.
  expect(formatDayOf(instant, "Asia/Kolkata")).toBe(both.split(",")[0]);
});

test("where no zone is named the gym's clocks tell, and the phone's own until they are known, and where they are asked for", () => {
  // Built from local parts, so it reads 9:05 in whatever zone the tests run; month 2 is March.
  const instant = new Date(2024, 2, 5, 9, 5);
  const onPhone = "5 Mar 2024, 9:05 am";
  expect([formatDateTime(instant), formatDateTime(instant, null), formatDateTime(instant, "Mars/Olympus")]).toEqual([onPhone, onPhone, onPhone]);
  // Kiritimati is 14 hours ahead of UTC, which makes 10:00 the midnight that begins 6 March. The
  // zone stays set afterwards, so a test that counts on the phone's own clock without passing null
  // belongs above this line.
  setGymTimeZone("Pacific/Kiritimati");
  expect(formatDateTime("2024-03-05T10:00:00Z")).toBe("6 Mar 2024, 12:00 am");
  expect(formatDateTime(instant, null)).toBe(onPhone);
});

// A refused text has no noon and comes back as its own label. 2023 had no 29 February: an engine
// may roll that day over to 1 March, which `calendarDateMs` notices by comparing the result with
// the text.
test.each([
  { text: "2024-02-29", noon: Date.UTC(2024, 1, 29, 12), label: "29 Feb" },
  { text: "2023-02-29", noon: null, label: "2023-02-29" },
  { text: "2024-2-9", noon: null, label: "2024-2-9" },
  { text: "2024-02-29T00:00", noon: null, label: "2024-02-29T00:00" },
])("only a real date of the calendar gets a chart label: $text", ({ text, noon, label }) => {
  expect([calendarDateMs(text), formatChartDay(text)]).toEqual([noon, label]);
});
