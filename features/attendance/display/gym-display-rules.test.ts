/*
 * Checks the display's rules as pure functions: the reducer, the times, the labels, the mapping of
 * failures and the request key. Nothing is rendered or mocked, since the clock and chance are
 * passed in as arguments. The fixtures build on one challenge, and the expected times are counted
 * from its issue at noon.
 */
import {
  failureFromError,
  type GymDisplayEvent,
  type GymDisplayState,
  newGymDisplayRequestKey,
  reduceGymDisplay,
  shouldKeepDisplayAwake,
} from "./gym-display-rules";
import { countdownLabel, gymDisplayStageView, rotationDueMs } from "./gym-display-times";

/**
 * Valid for exactly 60 seconds. With the margin of ten seconds, the latest time for a new code is
 * 50 seconds after noon.
 */
const challenge = { token: "tvkg1_code", issuedAt: "2031-03-10T12:00:00Z", expiresAt: "2031-03-10T12:01:00Z" };
const SHOWING: GymDisplayState = { phase: "showing", displayId: "display", challenge };
const REFRESHING: GymDisplayState = { ...SHOWING, phase: "refreshing" };
const LOST: GymDisplayState = { phase: "unreachable", displayId: "display", challenge, failure: "unavailable" };
/**
 * Unreachable like `LOST`, but with neither display nor code, which is what separates the two in
 * the tests below.
 */
const NEVER_OPENED: GymDisplayState = { phase: "unreachable", displayId: null, challenge: null, failure: "forbidden" };

// `toEqual` compares contents, so these rows do not prove that an ignored event returns the same
// object. The "opened" event in the second row also carries the phase of `SHOWING`, which the
// reducer does not read.
test.each<{ rule: string; from: GymDisplayState; event: GymDisplayEvent; to: GymDisplayState }>([
  { rule: "a second open starts nothing", from: SHOWING, event: { type: "open" }, to: SHOWING },
  { rule: "an answer after the close changes nothing", from: { phase: "closed" }, event: { ...SHOWING, type: "opened" }, to: { phase: "closed" } },
  { rule: "a failed open leaves no code", from: { phase: "opening" }, event: { type: "open-failed", failure: "forbidden" }, to: NEVER_OPENED },
  { rule: "without a code nothing is rotated", from: NEVER_OPENED, event: { type: "refresh" }, to: NEVER_OPENED },
  { rule: "a lost rotation keeps the code", from: REFRESHING, event: { type: "refresh-failed", failure: "unavailable" }, to: LOST },
  { rule: "the next try still shows it", from: LOST, event: { type: "refresh" }, to: REFRESHING },
  { rule: "a display that is gone is closed", from: REFRESHING, event: { type: "refresh-failed", failure: "gone" }, to: { phase: "closed" } },
])("$rule", ({ from, event, to }) => expect(reduceGymDisplay(from, event)).toEqual(to));

test("the screen stays on while a display may be open", () => {
  // The held display id decides, not the phase: `LOST` and `NEVER_OPENED` are both unreachable,
  // yet give opposite answers.
  expect([SHOWING, LOST, NEVER_OPENED, { phase: "opening" } as const].map(shouldKeepDisplayAwake)).toEqual([true, true, false, false]);
});

const noon = Date.parse("2031-03-10T12:00:00Z");

// With 55 seconds the expiry wins: min(55, 60 - 10) is 50. In the last two rows the expiry is not
// later than the issue, or parses to NaN, which fails the comparison, so the period alone counts.
test.each([
  { rule: "after the server's period", change: {}, seconds: 30, due: 30 },
  { rule: "ten seconds before the expiry at the latest", change: {}, seconds: 55, due: 50 },
  { rule: "by the period alone without a window", change: { expiresAt: challenge.issuedAt }, seconds: 30, due: 30 },
  { rule: "or with an unreadable one", change: { expiresAt: "soon" }, seconds: 30, due: 30 },
])("the next code is due $rule", ({ change, seconds, due }) => {
  expect(rotationDueMs({ ...challenge, ...change }, seconds)).toBe(noon + due * 1000);
});

// Zero lies far in the past on the server's clock, so `refreshDelayMs` leaves no wait.
test("a code that was issued at no readable time is replaced at once", () => expect(rotationDueMs({ ...challenge, issuedAt: "" })).toBe(0));

test("the countdown runs to the expiry, where the code goes", () => {
  // Part seconds are dropped, so 59.9 stays below a minute; 125 is 2 × 60 + 5, and a negative rest
  // is held at zero.
  expect([59.9, 60, 61, 125, -3].map(countdownLabel)).toEqual(["59s", "1m", "1m 1s", "2m 5s", "0s"]);
  expect(gymDisplayStageView(SHOWING, noon + 1000)).toMatchObject({ token: challenge.token, notice: "New code in 59s" });
  // Exactly the moment of expiry. A code is live only while its expiry is later than now, so here
  // it has already gone.
  const expired = (state: GymDisplayState) => gymDisplayStageView(state, noon + 60_000);
  expect(expired(LOST)).toMatchObject({ token: null, countdown: "0s", notice: "Code expired — reconnecting" });
  // This failure is not retried by itself, so the text must not promise a reconnection.
  expect(expired({ ...LOST, failure: "unauthorized" } as GymDisplayState)?.notice).toBe("Code expired");
  expect(expired(REFRESHING)?.notice).toBe("Code expired. Waiting for the next one…");
  expect(gymDisplayStageView(NEVER_OPENED, noon)).toBeNull();
});

// A conflict is told apart by its reason: only the exact text about an open display gives
// "already-open", any other conflict means "gone". The 400 counts as gone for its reason, while an
// error without a status falls through to "unavailable".
test.each([
  { failure: { code: "CONFLICT", data: { error: "gym display already open" } }, kind: "already-open" },
  { failure: { statusCode: 409, data: { error: "this gym display has closed" } }, kind: "gone" },
  { failure: { status: 404 }, kind: "gone" },
  { failure: { status: 400, data: { error: "invalid branch" } }, kind: "gone" },
  { failure: { status: 429 }, kind: "unavailable" },
  { failure: new Error("The server did not answer"), kind: "unavailable" },
])("the failure $failure is $kind", ({ failure, kind }) => expect(failureFromError(failure)).toBe(kind));

// The first part is the time in base 36. In the same base 0.5 is "0.i", and cutting the first two
// characters leaves "i".
test("a request key names the time and chance", () => expect(newGymDisplayRequestKey(1_700_000_000_000, () => 0.5)).toBe("gymdisplay-loyw3v28-i"));
