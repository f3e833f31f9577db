/*
 * Pins the wording of the sync delay at the points where it changes, and its absence when a time
 * cannot be used.
 */
import { offlineChipShortText, offlineChipTitle, syncDelayLabel } from "./sync-delay";

// Several values sit on the edges of rounding: 90 seconds are 1.5 minutes and become 2, 3570 are
// 59.5 minutes and become 1 hour, and 84,600 are 23.5 hours and become 1 day.
test.each([
  { seconds: -10, long: "Synced moments later", short: "Offline" },
  { seconds: 59, long: "Synced moments later", short: "Offline" },
  { seconds: 60, long: "Synced 1 minute later", short: "Offline · +1 min" },
  { seconds: 90, long: "Synced 2 minutes later", short: "Offline · +2 min" },
  { seconds: 3570, long: "Synced 1 hour later", short: "Offline · +1 h" },
  { seconds: 84_600, long: "Synced 1 day later", short: "Offline · +1 d" },
  { seconds: 3 * 86_400, long: "Synced 3 days later", short: "Offline · +3 d" },
])("a visit stored $seconds seconds after the tap: $long", ({ seconds, long, short }) => {
  const arrivedAt = "2031-03-10T06:30:00.000Z";
  const syncedAt = new Date(Date.parse(arrivedAt) + seconds * 1000).toISOString();
  expect([syncDelayLabel(arrivedAt, syncedAt), offlineChipShortText(arrivedAt, syncedAt)]).toEqual([long, short]);
  expect(offlineChipTitle(arrivedAt, syncedAt)).toContain(`${long}.`);
});

// One pair lacks the sync time, the other has an arrival that does not parse.
test("without both times nothing is said of the delay", () => {
  for (const [arrivedAt, syncedAt] of [
    ["2031-03-10T06:30:00.000Z", null],
    ["soon", "2031-03-10T06:30:00.000Z"],
  ] as const) {
    expect([syncDelayLabel(arrivedAt, syncedAt), offlineChipShortText(arrivedAt, syncedAt)]).toEqual(["", "Offline"]);
  }
});
