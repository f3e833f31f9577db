/*
 * Checks which announcements the send schema accepts, by laying one change at a time over a valid
 * announcement for the whole gym, and then what it makes of a request key with blanks and of a
 * missing `important`.
 */
import * as v from "valibot";
import { announcementSendInput } from "./announcements";

const ID = "0f8fad5b-d9cb-469f-a165-70867728950e";
/**
 * The request key has 8 characters, the fewest allowed, so the row with 7 sits just below the
 * limit.
 */
const announcement = { title: "Closed on Monday", body: "We open again on Tuesday.", audience: { kind: "gym" }, requestKey: "12345678" };

test.each([
  { rule: "everyone", change: {}, ok: true },
  { rule: "the whole gym is not one branch", change: { audience: { kind: "gym", branchId: ID } }, ok: false },
  { rule: "a branch is named", change: { audience: { kind: "branch" } }, ok: false },
  { rule: "90 days ahead", change: { audience: { kind: "expiring", days: 90 } }, ok: true },
  { rule: "91 are too many", change: { audience: { kind: "expiring", days: 91 } }, ok: false },
  { rule: "a time with an offset", change: { scheduledAt: "2026-05-01T10:00:00+05:30" }, ok: false },
  { rule: "a title is measured without its blanks", change: { title: ` ${"a".repeat(120)} ` }, ok: true },
  { rule: "a short request key", change: { requestKey: "1234567" }, ok: false },
])("announcement for $rule", ({ change, ok }) => expect(v.is(announcementSendInput, { ...announcement, ...change })).toBe(ok));

// The key is 8 characters long only with its two blanks. If it were trimmed to 6, parsing would
// fail.
test("blanks belong to the request key, and an announcement is not important by itself", () => {
  expect(v.parse(announcementSendInput, { ...announcement, requestKey: " 123456 " })).toMatchObject({ requestKey: " 123456 ", important: false });
});
