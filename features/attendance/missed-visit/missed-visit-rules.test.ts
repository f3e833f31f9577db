/*
 * Checks the rules beneath the form without rendering it: reading a typed time, turning a gym's
 * wall clock into an instant and back, the days on offer, the checks of a draft and the request
 * built from it. The last tables cover how failures are sorted and which attempt stays held
 * afterwards. Instants are written out in UTC and "now" is passed in, so the results do not hang
 * on this machine's clock or zone.
 */
import { businessLocalInstant, parseMissedVisitTime } from "@/data/local/wall-clock";
import { classifyMissedVisitFailure, type MissedVisitAttempt, missedVisitAttemptToKeep } from "./missed-visit-attempt";
import { buildMissedVisitInput, missedVisitArrivalDraft, missedVisitCopy, missedVisitDateOptions, validateMissedVisitDraft } from "./missed-visit-rules";

const KOLKATA = "Asia/Kolkata";

// Three digits are read as one for the hour and two for the minutes, so 705 is 07:05. An hour of
// 24, a minute of 60, a dot, five digits or a bare hour is refused.
test.each([
  { typed: "7:05", time: "07:05" },
  { typed: " 705 ", time: "07:05" },
  { typed: "2359", time: "23:59" },
  ...["24:00", "12:60", "7.05", "12345", "7"].map((typed) => ({ typed, time: null })),
])("the typed time $typed is $time", ({ typed, time }) => {
  const parsed = parseMissedVisitTime(typed);
  expect(parsed.ok ? parsed.time : null).toBe(time);
});

// Around a clock change the expected instant is the wall clock read as UTC, moved by the offset
// that holds at that moment. In New York, 01:30Z on 1 November still has -4, giving 05:30Z, the
// earlier of the two. In Berlin, 02:30Z on 25 October already has +1, giving 01:30Z, the later
// one. The skipped times follow the same way: -5 gives 07:30Z and +2 gives 00:30Z.
test.each([
  { rule: "a fixed offset", at: ["2026-11-19", "14:30", KOLKATA], instant: "2026-11-19T09:00:00.000Z" },
  { rule: "midnight", at: ["2026-01-01", "00:00", KOLKATA], instant: "2025-12-31T18:30:00.000Z" },
  { rule: "a time that comes twice", at: ["2026-11-01", "01:30", "America/New_York"], instant: "2026-11-01T05:30:00.000Z" },
  { rule: "a time that comes twice, east of Greenwich", at: ["2026-10-25", "02:30", "Europe/Berlin"], instant: "2026-10-25T01:30:00.000Z" },
  { rule: "a skipped time", at: ["2026-03-08", "02:30", "America/New_York"], instant: "2026-03-08T07:30:00.000Z" },
  { rule: "a skipped time, east of Greenwich", at: ["2026-03-29", "02:30", "Europe/Berlin"], instant: "2026-03-29T00:30:00.000Z" },
] as const)("the wall clock of a gym: $rule", ({ at: [date, time, zone], instant }) => {
  expect(businessLocalInstant(date, time, zone)).toBe(instant);
});

test("a date that is none, or an unknown zone, has no instant", () => {
  expect(() => businessLocalInstant("2026-02-29", "10:00", KOLKATA)).toThrow("invalid business-local arrival");
  // 2028 is a leap year, so this date exists and the zone alone is to blame.
  expect(() => businessLocalInstant("2028-02-29", "10:00", "Mars/Olympus")).toThrow();
  // The midnight case from the table above, turned back: the UTC day is 31 December, the gym's day
  // 1 January.
  expect(missedVisitArrivalDraft("2025-12-31T18:30:00.000Z", KOLKATA)).toEqual({ date: "2026-01-01", time: "00:00" });
  expect(missedVisitArrivalDraft("yesterday", KOLKATA)).toBeNull();
});

test("today and the seven days before it are on offer, across a month's end", () => {
  const options = missedVisitDateOptions("2026-03-01");
  expect(options.map(({ date }) => date)).toEqual([
    "2026-03-01",
    "2026-02-28",
    "2026-02-27",
    "2026-02-26",
    "2026-02-25",
    "2026-02-24",
    "2026-02-23",
    "2026-02-22",
  ]);
  // Two days have names; from the third on the label is the date itself.
  expect(options.slice(0, 3).map(({ label }) => label)).toEqual(["Today", "Yesterday", "27 Feb 2026"]);
});

/**
 * Sound but at the limits: the reason has 502 characters with its blanks and exactly 500 without
 * them.
 */
const draft = { branchId: " b ", date: "2026-03-01", time: "1430", reason: ` ${"x".repeat(500)} ` };
/**
 * 09:00Z is 14:30 in Kolkata, the very minute of the draft, so 14:31 is the first time that lies
 * in the future.
 */
const facts = { today: "2026-03-01", timezone: KOLKATA, now: new Date("2026-03-01T09:00:00.000Z") };

test.each([
  { rule: "an arrival of this minute is taken", change: {}, errors: null },
  { rule: "so is the oldest day, at any time", change: { date: "2026-02-22", time: "00:00" }, errors: null },
  { rule: "the day before it is not", change: { date: "2026-02-21" }, errors: { date: missedVisitCopy.date } },
  { rule: "nor is tomorrow", change: { date: "2026-03-02" }, errors: { date: missedVisitCopy.dateFuture } },
  { rule: "nor a date outside the calendar", change: { date: "2026-02-30" }, errors: { date: missedVisitCopy.date } },
  { rule: "a time still to come is said alone", change: { time: "14:31" }, errors: { time: missedVisitCopy.timeFuture } },
  {
    rule: "all other errors come together",
    change: { branchId: " ", time: "soon", reason: "x".repeat(501) },
    errors: { branchId: missedVisitCopy.branch, time: missedVisitCopy.time, reason: missedVisitCopy.reason },
  },
])("$rule", ({ change, errors }) => {
  // Each case lays its change over the sound draft, so an error in a field that was not changed
  // would show up as a failure.
  const checked = validateMissedVisitDraft({ ...facts, draft: { ...draft, ...change } });
  expect(checked.kind === "invalid" ? checked.errors : null).toEqual(errors);
});

test("a sound draft is sent without the blanks around it", () => {
  const built = buildMissedVisitInput({ ...facts, draft, memberId: "m", expectedAssignmentId: "a", requestKey: "retro-1" });
  const input = {
    memberId: "m",
    branchId: "b",
    expectedAssignmentId: "a",
    arrivedAt: "2026-03-01T09:00:00.000Z",
    reason: "x".repeat(500),
    requestKey: "retro-1",
  };
  // toMatchObject lets the result carry more than these fields; those listed must be equal.
  expect(built).toMatchObject({ kind: "ready", input });
});

// Each row lists the outcomes worth telling apart, not all of them. Null means that nothing is
// held any more.
test.each([
  { held: "pending", outcomes: { recorded: null, unavailable: "ambiguous", "rate-limited": "retryable", forbidden: null, "assignment-changed": null } },
  { held: "retryable", outcomes: { unavailable: "ambiguous", "rate-limited": "retryable", "key-conflict": null } },
  { held: "ambiguous", outcomes: { recorded: null, "key-conflict": "ambiguous", "rate-limited": "ambiguous", "assignment-changed": "quarantined" } },
  { held: "quarantined", outcomes: { recorded: null, unavailable: "quarantined", forbidden: "quarantined" } },
] as const)("a recording that is $held ends as $outcomes", ({ held, outcomes }) => {
  // The cast leaves out the other fields, which is enough because the function decides by the
  // state alone.
  const attempt = { requestKey: "retro-1", state: held } as MissedVisitAttempt;
  // A dropped attempt has no state; `?? null` turns that into the null used in the table.
  const kept = Object.keys(outcomes).map((outcome) => [outcome, missedVisitAttemptToKeep(attempt, outcome as keyof typeof outcomes)?.state ?? null]);
  expect(Object.fromEntries(kept)).toEqual(outcomes);
});

// The failures come in several shapes, with status, statusCode, code or as a bare string, and must
// end in the same set of classes. "no entitlement" is a reason without a class of its own, and a
// string that says nothing counts as "unavailable".
test.each([
  { failure: { status: 409, data: { error: "staff assignment changed" } }, kind: "assignment-changed" },
  { failure: { code: "CONFLICT", data: { error: "no entitlement" } }, kind: "key-conflict" },
  { failure: { code: "BAD_REQUEST" }, kind: "bad-request" },
  { failure: { statusCode: 400, data: { error: "arrival is outside the 7-day window" } }, kind: "arrival-window" },
  { failure: { status: 429 }, kind: "rate-limited" },
  { failure: { status: 503 }, kind: "unavailable" },
  { failure: "cut", kind: "unavailable" },
])("the failure $failure is $kind", ({ failure, kind }) => expect(classifyMissedVisitFailure(failure)).toBe(kind));
