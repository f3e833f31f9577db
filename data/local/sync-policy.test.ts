/*
 * Tests the rules that sync decides by: when a copy is filled anew, how long to wait after
 * failures, which status an error carries, and how the gate lets overlapping callers share one
 * run.
 */
import { errorStatus } from "@/api/error-status";
import { backoffDelayMs, SyncGate, shouldFullRefill } from "./sync-policy";

const DAY_MS = 86_400_000;

// The current time is one day after the epoch. A value of 1 is a millisecond short of a full day,
// and one in the future does not refill either.
test.each([
  { last: null, refills: true },
  { last: Number.NaN, refills: true },
  { last: 0, refills: true },
  { last: 1, refills: false },
  { last: DAY_MS * 2, refills: false },
])("a day after the epoch, a copy of $last is filled anew: $refills", ({ last, refills }) => expect(shouldFullRefill(last, DAY_MS)).toBe(refills));

test("each failure in a row waits twice as long, up to five minutes", () => {
  // One failure waits 2 s and each further one doubles it: the eighth gives 2 s × 128 = 256 s, and
  // the ninth would give 512 s but stops at 300 s.
  expect([-3, 0, 1, 2, 3, 8, 9, 40].map(backoffDelayMs)).toEqual([0, 0, 2_000, 4_000, 8_000, 256_000, 300_000, 300_000]);
});

// A status counts only as a whole number: 401.5 gives way to `statusCode`, and the text "401"
// gives way to the code.
test.each([
  { error: { status: 503 }, status: 503 },
  { error: { status: 401.5, statusCode: 404 }, status: 404 },
  { error: { status: "401", code: "FORBIDDEN" }, status: 403 },
  { error: { code: "UNAUTHORIZED" }, status: 401 },
  { error: { code: "NOT_FOUND" }, status: null },
  { error: "401", status: null },
  { error: null, status: null },
])("the status of $error is $status", ({ error, status }) => expect(errorStatus(error)).toBe(status));

test("whoever comes during a run shares its outcome, and finds the gate free after it", async () => {
  const gate = new SyncGate();
  const work = jest.fn(() => Promise.reject(new Error("broken")));
  const late = jest.fn();
  // Both calls are made before either is awaited, so the second one meets a gate that is still
  // running.
  const runs = [gate.run(work), gate.run(late)];
  expect(gate.isRunning).toBe(true);
  for (const run of runs) await expect(run).rejects.toThrow("broken");
  expect(late).not.toHaveBeenCalled();
  expect(gate.isRunning).toBe(false);
});
