/*
 * Checks the pure helpers for notes without drawing anything: failure sentences, the rights on
 * visible notes, and the wording of ages and facts. Errors are plain objects in the shape
 * readFailure takes, so no server is needed.
 */
import { canChangeNote, noteAudiencePayload, noteFailureCopy, noteReadFailureCopy } from "./note-rules";
import { noteAge, noteFacts } from "./note-texts";

// The cases cover both steps of the lookup. An Error without a status counts as no answer; the
// number 7 and "something new" are no listed reasons, so their status decides; the listed reasons
// win over the status.
test.each([
  [new Error("Live staff API is unavailable in this build."), "Tovrek could not be reached. Check your connection and try again."],
  [{ status: 503 }, "The internal note could not be saved. Try again."],
  [{ status: 403, data: { error: 7 } }, "Your current role cannot do this in this gym."],
  [{ status: 403, data: { error: "business selection required" } }, "Choose a gym to continue."],
  [{ status: 409, data: { error: "something new" } }, "That note was already saved. Refresh the list."],
  [
    { status: 409, data: { error: "note was changed by another edit" } },
    "Another staff member changed this note. Reopen it to see the latest version, then save again.",
  ],
])("a note that failed with %j", (error, copy) => expect(noteFailureCopy(error)).toBe(copy));

test("notes that can't be read are not told as a note that was not saved", () => {
  // The same 503 gives the "could not be saved" sentence in the table above.
  expect(noteReadFailureCopy({ status: 503 })).toBe("The notes could not be loaded. Try again.");
});

test("a note that the member sees is changed by owner and admin alone, who alone decide on it", () => {
  // Reception stands for a role without the right, null for no role at all.
  const roles = ["owner", "admin", "reception", null];
  expect(roles.map((role) => canChangeNote(role, true))).toEqual([true, true, false, false]);
  expect(roles.map((role) => canChangeNote(role, false))).toEqual([true, true, true, true]);
  // Without the right even a true value is left out; with it, false is sent and not dropped.
  expect([noteAudiencePayload(false, true), noteAudiencePayload(true, false)]).toEqual([{}, { memberVisible: false }]);
});

test("the age of a version changes its unit at an hour and at a day", () => {
  const now = Date.parse("2031-03-05T12:00:00Z");
  // Turns minutes before now into a timestamp; a negative number lies in the future.
  const ago = (minutes: number) => noteAge(new Date(now - minutes * 60_000).toISOString(), now);
  // Values sit on both sides of each limit: 59.9 is cut to 59 minutes, 60 becomes an hour, 1439
  // minutes are still 23 hours and 1440 make a day.
  expect([-5, 0.9, 59.9, 60, 24 * 60 - 1, 24 * 60].map(ago)).toEqual(["just now", "just now", "59m ago", "1h ago", "23h ago", "1d ago"]);
  // Each fallback at once: no name and a date that cannot be parsed.
  const currentRevision = {
    id: "r",
    body: null,
    memberVisible: false,
    retracted: true,
    revisedByAssignmentId: "a",
    revisedByDisplayName: null,
    createdAt: "?",
  };
  // The unreadable date leaves an empty age, hence the two separators with only spaces between
  // them.
  expect(noteFacts({ branchId: "gone", currentRevision }, [], now)).toBe("Retracted by a staff member ·  · A branch");
});
