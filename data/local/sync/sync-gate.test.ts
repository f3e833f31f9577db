/*
 * Overlaps two calls on one gate, with work that rejects, to cover the failing path.
 */
import { SyncGate } from "./sync-gate";

test("whoever comes during a run shares its outcome, and finds the gate free after it", async () => {
  const gate = new SyncGate();
  const work = jest.fn(() => Promise.reject(new Error("broken")));
  const late = jest.fn();
  const runs = [gate.run(work), gate.run(late)];
  expect(gate.isRunning).toBe(true);
  for (const run of runs) await expect(run).rejects.toThrow("broken");
  expect(late).not.toHaveBeenCalled();
  // `finally` empties the gate before the shared promise settles, so no further wait is needed.
  expect(gate.isRunning).toBe(false);
});
