import { ANSWER_LIMIT_MS } from "./answer-limit";
import { SILENT_SAVE_LIMIT_MS, sendRequest } from "./send-request";
import { answeredSoon, noteAnswer, PATIENCE_MS, SHORT_PATIENCE_MS } from "./silent-connection";

const realFetch = globalThis.fetch;
beforeEach(() => {
  jest.useFakeTimers();
  globalThis.fetch = (_request, init) => new Promise((_, fail) => init?.signal?.addEventListener("abort", () => fail(new Error("Aborted"))));
});
afterEach(() => {
  jest.useRealTimers();
  globalThis.fetch = realFetch;
});

/** Gives how long somebody waits for an answer that never comes, and after how long a read and a save end. */
async function patience() {
  const start = Date.now();
  const ended: number[] = [];
  const requests = [answeredSoon(new Promise(() => {})), sendRequest("http://gym.test", {}), sendRequest("http://gym.test", { method: "POST" })];
  for (const [index, request] of requests.entries()) {
    request.catch(() => {
      ended[index] = Date.now() - start;
    });
  }
  await jest.advanceTimersByTimeAsync(ANSWER_LIMIT_MS);
  return ended;
}

test("over a network that leads nowhere only the first wait is long, until something is answered again", async () => {
  expect(await patience()).toEqual([PATIENCE_MS, ANSWER_LIMIT_MS, ANSWER_LIMIT_MS]);
  expect(await patience()).toEqual([SHORT_PATIENCE_MS, ANSWER_LIMIT_MS, SILENT_SAVE_LIMIT_MS]);
  noteAnswer();
  expect(await patience()).toEqual([PATIENCE_MS, ANSWER_LIMIT_MS, ANSWER_LIMIT_MS]);
});
