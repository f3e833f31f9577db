/*
 * Tests the conversion between the gym's clock and UTC instants, the building of a correction
 * request from a draft, the sorting of failures and the preview lines. Kolkata is the usual zone:
 * at UTC+05:30 without daylight saving, a wrong offset shows in the minutes as well as in the
 * hours.
 */
import { buildCorrectionInput, type CorrectionDraft, classifyCorrectionFailure, previewSummaryLines } from "./correction-rules";
import { businessWallClockToIso, formatGymDateTime, formatGymTime, isoToBusinessWallClock } from "./gym-wall-clock";

const KOLKATA = "Asia/Kolkata";

// 09:30 in Kolkata is 04:00 UTC, 5 h 30 min earlier. A date or time that does not exist must give
// null and not roll over: 29 February 2026 may not turn into 1 March.
test.each([
  { rule: "two digits each", at: ["2026-11-16", "09:30", KOLKATA], instant: "2026-11-16T04:00:00.000Z" },
  { rule: "one digit for the hour is too few", at: ["2026-11-16", "9:30", KOLKATA], instant: null },
  { rule: "a day has no 24th hour", at: ["2026-11-16", "24:00", KOLKATA], instant: null },
  { rule: "nor has an hour 60 minutes", at: ["2026-11-16", "12:60", KOLKATA], instant: null },
  { rule: "a leap day", at: ["2028-02-29", "00:00", "UTC"], instant: "2028-02-29T00:00:00.000Z" },
  { rule: "one in another year", at: ["2026-02-29", "00:00", "UTC"], instant: null },
  { rule: "a zone that this device does not know", at: ["2026-11-16", "09:30", "Mars/Olympus"], instant: null },
] as const)("a corrected time: $rule", ({ at: [date, time, zone], instant }) => expect(businessWallClockToIso(date, time, zone)).toBe(instant));

test("an instant shows as the gym's clock does", () => {
  // 18:30 UTC plus 5 h 30 min is midnight, so the gym is already in the next day and year, and the
  // hour must read 00, not 24.
  expect(isoToBusinessWallClock("2025-12-31T18:30:00Z", KOLKATA)).toEqual({ date: "2026-01-01", time: "00:00" });
  expect(isoToBusinessWallClock("soon", KOLKATA)).toBeNull();
  expect([formatGymDateTime("2026-11-16T04:00:00Z", KOLKATA), formatGymTime("2025-12-31T18:30:00Z", KOLKATA)]).toEqual(["16 Nov, 09:30", "00:00"]);
  // An unreadable instant shows as a dash, while an unknown zone falls back to the instant's own
  // text.
  expect([formatGymDateTime("soon", KOLKATA), formatGymDateTime("2026-11-16T04:00:00Z", "Mars/Olympus")]).toEqual(["—", "2026-11-16T04:00:00Z"]);
});

/**
 * The spaces around the reason must be trimmed on the way out. Date and time are filled in
 * although an invalidation has to leave them behind.
 */
const draft: CorrectionDraft = { kind: "invalidate", reason: " Wrong person ", date: "2026-11-16", time: "09:30" };
const visit = { memberId: "m", visitId: "v", expectedAssignmentId: "a", requestKey: "correction-1", timezone: KOLKATA };

test.each([
  { rule: "an invalidation carries no time", change: {}, sent: { kind: "invalidate", reason: "Wrong person", expectedRevisionId: null } },
  { rule: "an arrival its own", change: { kind: "arrival" }, sent: { correctedArrivedAt: "2026-11-16T04:00:00.000Z" } },
  { rule: "a check-out its own", change: { kind: "checkout_set" }, sent: { correctedCheckedOutAt: "2026-11-16T04:00:00.000Z" } },
] as const)("$rule", ({ change, sent }) => {
  const built = buildCorrectionInput({ ...visit, draft: { ...draft, ...change } });
  expect(built).toMatchObject({ ok: true, input: sent });
  // toMatchObject lets extra fields pass, so the names starting with "corrected" are compared on
  // their own: an arrival that also carried correctedCheckedOutAt would fail here.
  const instants = built.ok ? Object.keys(built.input).filter((field) => field.startsWith("corrected")) : [];
  expect(instants).toEqual(Object.keys(sent).filter((field) => field.startsWith("corrected")));
});

test("a reason is asked for before the time", () => {
  const broken = { ...draft, kind: "arrival", time: "soon" } as const;
  // Reason and time are both wrong in this call, yet the reason alone is reported; the time gets
  // its message once a reason is there.
  expect(buildCorrectionInput({ ...visit, draft: { ...broken, reason: "  " } })).toEqual({ ok: false, message: "Add a reason for this correction." });
  expect(buildCorrectionInput({ ...visit, draft: broken })).toEqual({ ok: false, message: "Enter a valid date and time in the gym's timezone." });
});

// A 429 is a definite failure here, whereas a 503 or a missing answer leaves open whether the
// correction was saved.
test.each([
  { failure: { code: "UNAUTHORIZED" }, kind: "unauthorized" },
  { failure: { status: 409 }, kind: "conflict" },
  { failure: { status: 429 }, kind: "invalid" },
  { failure: { status: 503 }, kind: "ambiguous" },
  { failure: new Error("The server did not answer"), kind: "ambiguous" },
])("the failure $failure is $kind", ({ failure, kind }) => expect(classifyCorrectionFailure(failure)).toBe(kind));

test("a preview says what becomes of the visit and of the day", () => {
  const arrivedAt = "2026-11-16T04:00:00Z";
  const effect = (visitCountDelta: number) => ({ visitCountDelta, durationSecondsDelta: null });
  expect(previewSummaryLines({ effective: { invalid: true, arrivedAt, checkedOutAt: null, durationSeconds: null }, effect: effect(-1) }, KOLKATA)).toEqual([
    "Arrival: 16 Nov, 09:30",
    "Check-out: Open",
    "Duration: —",
    "This visit will no longer count.",
    "-1 arrival for the day.",
  ]);
  // From 04:00 to 05:05 UTC is 65 minutes or 3900 seconds, hence "1 h 5 min". The slice below
  // drops the arrival line, which the first case covers.
  const stayed = { invalid: false, arrivedAt, checkedOutAt: "2026-11-16T05:05:00Z", durationSeconds: 3900 };
  expect(previewSummaryLines({ effective: stayed, effect: effect(0) }, KOLKATA).slice(1)).toEqual([
    "Check-out: 16 Nov, 10:35",
    "Duration: 1 h 5 min",
    "Arrivals for the day stay the same.",
  ]);
  expect(previewSummaryLines({ effective: stayed, effect: effect(2) }, KOLKATA).at(-1)).toBe("+2 arrivals for the day.");
});
