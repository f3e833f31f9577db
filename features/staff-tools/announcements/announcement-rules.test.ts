/*
 * Pins down the announcement rules: which drafts are accepted, what is sent for them, when two
 * drafts count as the same, and how outcomes are worded. The functions take the time as an
 * argument, so a fixed NOW stands for the clock and the limits can be tried to the half minute.
 * Dates are built from local parts, so the expectations do not hang on one time zone.
 */
import {
  type AnnouncementDraft,
  cancelFailureCopy,
  channelSummary,
  draftFingerprint,
  emptyDraft,
  readReceiptLabel,
  scheduledInstant,
  sendFailureCopy,
  sentCopy,
  toSendInput,
  validateDraft,
} from "./announcement-rules";

// No clock is put forward or back in the 90 days after it.
const NOW = new Date(2031, 5, 4, 9, 29, 30).getTime();
/**
 * Valid as it stands, so a case that changes one field shows the effect of that field alone. The
 * blanks around the title are there to be trimmed.
 */
const written: AnnouncementDraft = { ...emptyDraft, title: " Diwali hours ", body: "We open at 7." };

// NOW is 09:29:30, so 09:30 lies 30 seconds ahead and is refused, while 09:31 lies 90 seconds
// ahead and passes the one-minute threshold. The 2nd of September is 90 days after the 4th of
// June; at 09:30 it is 30 seconds beyond the limit. The comparison is with the whole error object,
// so an unexpected extra error fails a case too.
test.each<{ rule: string; change: Partial<AnnouncementDraft>; errors: object }>([
  { rule: "an empty form lacks its texts only", change: { title: " ", body: "" }, errors: { title: "Enter a title.", body: "Enter the message." } },
  { rule: "a title counts without its outer blanks", change: { title: ` ${"x".repeat(120)} ` }, errors: {} },
  { rule: "a longer title is refused", change: { title: "x".repeat(121) }, errors: { title: "Keep the title within 120 characters." } },
  { rule: "a branch must be chosen", change: { audienceKind: "branch", planId: "p" }, errors: { audience: "Choose a branch." } },
  { rule: "90 days are the most", change: { audienceKind: "expiring", days: " 090 " }, errors: {} },
  { rule: "91 days are too many", change: { audienceKind: "expiring", days: "91" }, errors: { audience: "Enter a number of days from 1 to 90." } },
  {
    rule: "half a minute ahead is no future",
    change: { when: "later", scheduledLocal: "2031-06-04T09:30" },
    errors: { schedule: "Choose a time in the future." },
  },
  { rule: "more than a minute ahead is", change: { when: "later", scheduledLocal: "2031-06-04T09:31" }, errors: {} },
  {
    rule: "90 days ahead end with the minute",
    change: { when: "later", scheduledLocal: "2031-09-02T09:30" },
    errors: { schedule: "Announcements can be scheduled up to 90 days ahead." },
  },
  { rule: "a time that is not asked for is not judged", change: { scheduledLocal: "soon" }, errors: {} },
])("$rule", ({ change, errors }) => expect(validateDraft({ ...written, ...change }, NOW)).toEqual(errors));

// The first four fit the pattern but roll over to another date or time, such as the 30th of
// February to the 2nd of March. The last three fail the pattern itself: no T, a one-digit hour, a
// leading blank.
test.each(["2031-02-30T10:00", "2031-13-01T10:00", "2031-03-04T24:00", "2031-03-04T10:60", "2031-03-04 10:00", "2031-03-04T9:00", " 2031-03-04T10:00"])(
  "%j names no time",
  (text) => expect(scheduledInstant(text)).toBeNull(),
);

test("a scheduled time is the phone's own, and is forgotten when the announcement goes out at once", () => {
  const later: AnnouncementDraft = { ...written, when: "later", scheduledLocal: "2031-06-04T18:00" };
  const sent = { title: "Diwali hours", body: "We open at 7.", important: false, audience: { kind: "gym" }, requestKey: "key" };
  // The expected instant is also made from local parts, so this holds in whatever zone the tests
  // run.
  expect(toSendInput(later, "key", NOW)).toEqual({ ...sent, scheduledAt: new Date(2031, 5, 4, 18).toISOString() });
  // The typed time is still in the draft here; it is the choice of "now" that makes it null.
  expect(toSendInput({ ...later, when: "now" }, "key", NOW)).toEqual({ ...sent, scheduledAt: null });
});

test("only what would be sent makes another announcement", () => {
  const base: AnnouncementDraft = { ...written, audienceKind: "expiring" };
  // The base has the days "7" of the empty draft, and "07" is the same number. The branch does not
  // belong to this audience, and the time does not count while the announcement goes out at once.
  const same: Partial<AnnouncementDraft>[] = [{ title: "Diwali hours" }, { days: "07" }, { branchId: "b" }, { scheduledLocal: "2031-06-04T18:00" }];
  for (const change of same) expect(draftFingerprint({ ...base, ...change })).toBe(draftFingerprint(base));
  const other: Partial<AnnouncementDraft>[] = [{ title: "Holi hours" }, { days: "8" }, { important: true }];
  for (const change of other) expect(draftFingerprint({ ...base, ...change })).not.toBe(draftFingerprint(base));
});

// A lost connection or a 503 leaves open whether the write took place, so the text sends the
// reader to the list. A 429 is a plain refusal and may say that nothing was done.
test("an unclear outcome and a refusal are told apart, for a send and for a cancel", () => {
  expect(sendFailureCopy(new TypeError("Failed to fetch"))).toBe("May have been sent — check the list before retrying. Retry sends the same request.");
  expect(cancelFailureCopy({ status: 503 })).toBe("May have been cancelled — check the list before retrying.");
  expect(sendFailureCopy({ status: 429 })).toBe("The announcement could not be sent. Try again.");
  expect(cancelFailureCopy({ status: 429 })).toBe("The announcement could not be cancelled. Try again.");
  // The same conflict is worded differently for a send, where it concerns the request key.
  expect(cancelFailureCopy({ status: 409 })).toBe("That announcement was already sent or cancelled.");
  // A code without an HTTP status is enough to recognise the failure.
  expect(cancelFailureCopy({ code: "NOT_FOUND" })).toBe("That announcement no longer exists.");
});

test("an answer tells what became of the announcement", () => {
  expect(sentCopy({ status: "sent", recipientCount: 1 })).toBe("Announcement sent to 1 member.");
  // Without a count the sentence ends after the verb instead of naming a number of members.
  expect(sentCopy({ status: "scheduled", recipientCount: null })).toBe("Announcement scheduled.");
});

test("counts that are nought are left out, but for what was sent", () => {
  expect(channelSummary("Push", { sent: 12, pending: 3, skipped: 0, failed: 1 })).toBe("Push: 12 sent, 3 waiting, 1 failed");
  // The sent count stays even at nought, so the line is never left with a channel and no figure.
  expect(channelSummary("Email", { sent: 0, pending: 0, skipped: 0, failed: 0 })).toBe("Email: 0 sent");
  expect(readReceiptLabel(3, null)).toBe("3 read so far; recipients are resolved when sent.");
});
