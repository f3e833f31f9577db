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
  noteAnswer();
  expect(await patience()).toEqual([PATIENCE_MS, SAVE_PATIENCE_MS, ANSWER_LIMIT_MS, ANSWER_LIMIT_MS]);
});

test("what never gets an answer, beside others that do, is asked for again at once and then less and less often", async () => {
  const asked: number[] = [];
  const start = Date.now();
  const ask = () => {
    asked.push((Date.now() - start) / 1000);
    noteNoAnswer();
    noteAnswer();
  };
  const stop = subscribeAnswered(ask);
  ask();
  await jest.advanceTimersByTimeAsync(190_000);
  stop();
  expect(asked).toEqual([0, 0, 1, 3, 7, 15, 31, 63, 123, 183]);
});
