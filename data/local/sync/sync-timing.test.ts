/*
 * Pins the edges of two timing rules with tables of inputs: the age at which a copy is refilled,
 * and the wait after repeated failures.
 */
import { backoffDelayMs, shouldFullRefill } from "./sync-timing";

const DAY_MS = 86_400_000;

test.each([
  { last: null, refills: true },
  { last: Number.NaN, refills: true },
  { last: 0, refills: true },
  { last: 1, refills: false },
  { last: DAY_MS * 2, refills: false },
])("a day after the epoch, a copy of $last is filled anew: $refills", ({ last, refills }) => expect(shouldFullRefill(last, DAY_MS)).toBe(refills));

test("each failure in a row waits twice as long, up to five minutes", () => {
  // Eight failures give 2,000 × 128 = 256,000 ms; nine would give 512,000, so the cap applies.
  expect([-3, 0, 1, 2, 3, 8, 9, 40].map(backoffDelayMs)).toEqual([0, 0, 2_000, 4_000, 8_000, 256_000, 300_000, 300_000]);
});
