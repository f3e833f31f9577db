import { ANSWER_LIMIT_MS } from "./answer-limit";
import { SILENT_SAVE_LIMIT_MS, sendRequest } from "./send-request";
import {
  answeredSoon,
  noteAnswer,
  noteNoAnswer,
  PATIENCE_MS,
  SAVE_PATIENCE_MS,
  SHORT_PATIENCE_MS,
  SILENT_SAVE_PATIENCE_MS,
  savedSoon,
  subscribeAnswered,
} from "./silent-connection";

const realFetch = globalThis.fetch;
beforeEach(() => {
  jest.useFakeTimers();
  globalThis.fetch = (_request, init) => new Promise((_, fail) => init?.signal?.addEventListener("abort", () => fail(new Error("Aborted"))));
});
afterEach(() => {
  jest.useRealTimers();
  globalThis.fetch = realFetch;
});

const yes = async () => true;

/** Gives how long somebody waits for an answer and a save that never end, and after how long the requests of a read and a save do. */
async function patience() {
  const start = Date.now();
  const ended: number[] = [];
  const requests = [
    answeredSoon(new Promise(() => {}), yes),
    savedSoon(new Promise(() => {})),
    sendRequest("http://gym.test", {}),
    sendRequest("http://gym.test", { method: "POST" }),
  ];
  for (const [index, request] of requests.entries()) {
    request.catch(() => {
      ended[index] = Date.now() - start;
    });
  }
  await jest.advanceTimersByTimeAsync(ANSWER_LIMIT_MS);
  return ended;
}

test("over a network that leads nowhere only the first wait is long, until something is answered again", async () => {
  expect(await patience()).toEqual([PATIENCE_MS, SAVE_PATIENCE_MS, ANSWER_LIMIT_MS, ANSWER_LIMIT_MS]);
  expect(await patience()).toEqual([SHORT_PATIENCE_MS, SILENT_SAVE_PATIENCE_MS, ANSWER_LIMIT_MS, SILENT_SAVE_LIMIT_MS]);
  noteAnswer("any");
  expect(await patience()).toEqual([PATIENCE_MS, SAVE_PATIENCE_MS, ANSWER_LIMIT_MS, ANSWER_LIMIT_MS]);
});

/** When something is asked for that is always cut after a while, though others are answered, in seconds; and once the network is back. */
async function timesOfAsking(cutAfterMs: number) {
  await jest.advanceTimersByTimeAsync(3_600_000);
  const times: number[] = [];
  const start = Date.now();
  const ask = async () => {
    times.push((Date.now() - start) / 1000);
    if (cutAfterMs) await new Promise((cut) => setTimeout(cut, cutAfterMs));
    noteNoAnswer("save");
    noteAnswer("pull");
  };
  const stop = subscribeAnswered(ask);
  void ask();
  await jest.advanceTimersByTimeAsync(190_000);
  noteNoAnswer("pull");
  noteAnswer("pull");
  stop();
  return times;
}

test("what is always cut beside others that are answered is asked for less and less often, but at once when the network is back", async () => {
  expect(await timesOfAsking(0)).toEqual([0, 0, 1, 3, 7, 15, 31, 63, 123, 183, 190]);
  expect(await timesOfAsking(2000)).toEqual([0, 2, 4, 6, 10, 18, 34, 66, 126, 186, 190]);
});
