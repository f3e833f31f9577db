/*
 * Measures both limits side by side on a fake clock. Whether the connection is silent is kept in
 * the module, so every call of `patience` starts from what the one before left behind, and the
 * order of the three rounds matters.
 */
import { ANSWER_LIMIT_MS, answerLimit, SILENT_LIMIT_MS } from "./answer-limit";
import { answeredSoon, noteAnswer, PATIENCE_MS, SHORT_PATIENCE_MS } from "./silent-connection";

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

/** Gives after how many seconds somebody stops waiting, and after how many a request itself ends. */
async function patience(): Promise<[waiting: number, request: number]> {
  const start = Date.now();
  let waiting = 0;
  let request = 0;
  const note = () => (request = Date.now() - start);
  answerLimit().addEventListener("abort", note);
  answeredSoon(new Promise(() => {})).catch(() => (waiting = Date.now() - start));
  // The asynchronous advance lets the rejection run at its own moment; otherwise `Date.now()`
  // would already show the end.
  await jest.advanceTimersByTimeAsync(ANSWER_LIMIT_MS);
  return [waiting, request];
}

test("over a network that leads nowhere only the first wait is long, until something is answered again", async () => {
  expect(await patience()).toEqual([PATIENCE_MS, ANSWER_LIMIT_MS]);
  expect(await patience()).toEqual([SHORT_PATIENCE_MS, SILENT_LIMIT_MS]);
  noteAnswer();
  expect(await patience()).toEqual([PATIENCE_MS, ANSWER_LIMIT_MS]);
});
