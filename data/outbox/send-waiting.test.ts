/*
 * Plays a server outage and its end under fake timers. The mocked replay first defers each run,
 * then ends one as done and empties the pending count. The test itself raises no network event, so
 * time alone must bring the later runs, and their number is what is checked.
 */
import { noteOutboxChange } from "./outbox-changes";
import { readOutboxCountsForScope, triggerOutboxReplay } from "./outbox-db";
import { sendWaitingSaves } from "./send-waiting";

jest.mock("@/data/local/sync/sync-state", () => ({ getActiveScope: () => ({ accountId: "staff", businessId: "gym" }) }));
jest.mock("@/platform/device/application-state", () => ({ isInForeground: () => true, subscribeForeground: () => () => {} }));
jest.mock("./outbox-db", () => ({ readOutboxCountsForScope: jest.fn(), triggerOutboxReplay: jest.fn() }));

const replay = jest.mocked(triggerOutboxReplay);

test("a save that waits is sent soon after the server is back, without a word from the network, and then no more", async () => {
  jest.useFakeTimers();
  let pending = 1;
  jest.mocked(readOutboxCountsForScope).mockImplementation(async () => ({ pending, sending: 0, needsAttention: 0, done: 0 }));
  const endReplay = async (status: "deferred" | "done") => {
    // Reports a change while the sender is still busy, which its `isSending` flag has to ignore,
    // or each run could begin another loop.
    noteOutboxChange();
    return { status, sent: status === "done" ? 1 : 0, needsAttention: 0 };
  };
  replay.mockImplementation(() => endReplay("deferred"));
  const stop = sendWaitingSaves();
  noteOutboxChange();
  await jest.advanceTimersByTimeAsync(120_000);
  expect(replay.mock.calls.length).toBeLessThan(10);

  replay.mockImplementation(() => {
    // Emptied before the run returns, because the loop ends on a pending count of 0 and not on the
    // status "done".
    pending = 0;
    return endReplay("done");
  });
  const tried = replay.mock.calls.length;
  await jest.advanceTimersByTimeAsync(30_000);
  expect(replay).toHaveBeenCalledTimes(tried + 1);
  await jest.advanceTimersByTimeAsync(120_000);
  expect(replay).toHaveBeenCalledTimes(tried + 1);
  stop();
  jest.useRealTimers();
});
