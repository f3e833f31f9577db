/*
 * Checks the attendance schemas by parsing plain values, with no server involved. A few valid
 * bodies at the top are spread into the cases, and a case then changes the one thing it is about.
 * Some tests look at the parsed value, others only at acceptance or at the exact messages.
 */
import * as v from "valibot";
import {
  attendanceDayVisitsInput,
  checkOutVisitInput,
  homeBranchNoticesInput,
  listVisitsInput,
  recordOfflineVisitInput,
  recordVisitInput,
  scanPassInput,
  visitCorrectionInput,
  visitOutput,
} from "./attendance-visits";
import { gymDisplayTokenSchema } from "./gym-display";
import { memberPassIssueInput } from "./member-passes";

/**
 * Its capital letters make lower-casing visible; an id already in small letters would pass either
 * way.
 */
const ID = "0F0E0D0C-0B0A-1909-0807-060504030201";
const write = { memberId: ID, branchId: ID, requestKey: " key ", expectedAssignmentId: ID };
const correction = { memberId: ID, visitId: ID, reason: "mistake", expectedRevisionId: null, expectedAssignmentId: ID, requestKey: "key" };
/**
 * The token body is five characters eight times plus three, 40 + 3 = 43, the exact length that the
 * pattern asks for.
 */
const pass = { token: `tvkp1_${"aB3_-".repeat(8)}xyz`, branchId: ID, requestKey: "key", expectedAssignmentId: ID };

const accepts = (schema: v.GenericSchema, value: unknown) => v.safeParse(schema, value).success;
/**
 * Gives undefined for a value that parses, so an expected list of messages also proves the
 * refusal.
 */
const messages = (schema: v.GenericSchema, value: unknown) => v.safeParse(schema, value).issues?.map((issue) => issue.message);

test("ids and keys of a write are normalised, those of the notices are not", () => {
  const id = ID.toLowerCase();
  expect(v.parse(recordVisitInput, write)).toEqual({ memberId: id, branchId: id, requestKey: "key", expectedAssignmentId: id });
  // The notices keep the id as sent, capitals included, and fill in the absent limit.
  expect(v.parse(homeBranchNoticesInput, { branchId: ID })).toEqual({ branchId: ID, limit: 25 });
  // Query values arrive as text, so "10" has to come out as a number.
  expect(v.parse(listVisitsInput, { memberId: ID, limit: "10" }).limit).toBe(10);
});

// Each row should break one rule only: the assertion sees a bare false and cannot tell a second
// mistake from the intended one. An expectedRevisionId of undefined is refused because the field
// takes null or an id.
test.each([
  { rule: "a live check-in carries no time", schema: recordVisitInput, value: { ...write, arrivedAt: "2026-03-01T10:00:00Z" } },
  {
    rule: "a check-out carries no time",
    schema: checkOutVisitInput,
    value: { memberId: ID, visitId: ID, requestKey: "key", checkedOutAt: "2026-03-01T10:00:00Z" },
  },
  { rule: "an arrival needs a zone", schema: recordOfflineVisitInput, value: { ...write, arrivedAt: "2026-03-01T10:00:00" } },
  {
    rule: "an invalidation refuses the field of another kind",
    schema: visitCorrectionInput,
    value: { ...correction, kind: "invalidate", correctedArrivedAt: "2026-03-01T10:00:00Z" },
  },
  { rule: "an arrival correction needs its time", schema: visitCorrectionInput, value: { ...correction, kind: "arrival" } },
  {
    rule: "a correction says which revision it expects",
    schema: visitCorrectionInput,
    value: { ...correction, kind: "invalidate", expectedRevisionId: undefined },
  },
  { rule: "a first pass says that it expects no event", schema: memberPassIssueInput, value: { memberId: ID, requestKey: "key", expectedAssignmentId: ID } },
])("$rule", ({ schema, value }) => expect(accepts(schema, value)).toBe(false));

test("an arrival may carry an offset", () => {
  expect(accepts(recordOfflineVisitInput, { ...write, arrivedAt: "2026-03-01T10:00:00+05:30" })).toBe(true);
});

test("a pass token is exact, blanks included", () => {
  expect(accepts(scanPassInput, pass)).toBe(true);
  // In turn: first letter missing, 44 characters in the body, a leading blank, a prefix in
  // capitals, and a "+" from the ordinary Base64 alphabet with the length unchanged.
  for (const token of [pass.token.slice(1), `${pass.token}a`, ` ${pass.token}`, pass.token.replace("tvkp1", "TVKP1"), pass.token.replace("_-", "+-")]) {
    expect(messages(scanPassInput, { ...pass, token })).toEqual(["malformed member pass token"]);
  }
  // Both patterns want 43 characters from the same alphabet, so the prefix alone keeps a pass from
  // being taken for a display code.
  expect(messages(gymDisplayTokenSchema, pass.token)).toEqual(["malformed gym display token"]);
});

test("a day gives one message, for its form or for the calendar", () => {
  // The form is right but February has no 30th; the next case is a real day without its leading
  // zeros.
  expect(messages(attendanceDayVisitsInput, { branchId: ID, date: "2026-02-30" })).toEqual(["Enter a real calendar date."]);
  expect(messages(attendanceDayVisitsInput, { branchId: ID, date: "2026-2-3" })).toEqual(["Enter a date as YYYY-MM-DD."]);
});

test("a visit without its later fields reads as live, valid and uncorrected", () => {
  // Leaves out recordedOffline, syncedAt, invalid, latestCorrectionId and branchWarning.
  const visit = {
    id: ID,
    memberId: ID,
    branchId: ID,
    requestKey: "key",
    arrivedAt: "2026-03-01T10:00:00.000Z",
    admissionBasis: "covered",
    recordedByAssignmentId: null,
    createdAt: "2026-03-01T10:00:00.000Z",
    checkedOutAt: null,
    durationSeconds: null,
    source: "live",
    attestedArrivalAt: null,
    confirmedAt: null,
    retrospectiveReason: null,
    confirmingStaffDisplayName: null,
  };
  // Three of the omitted fields gain defaults; syncedAt and branchWarning have none and stay
  // absent.
  expect(v.parse(visitOutput, visit)).toEqual({ ...visit, recordedOffline: false, invalid: false, latestCorrectionId: null });
});
