import { NoAnswerError } from "./no-answer";
import { answeredSoon, isConnectionSilent, PATIENCE_MS, SHORT_PATIENCE_MS } from "./silent-connection";

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

/** Says whether somebody still waits after that time. */
async function waitsAfter(ms: number, request: Promise<unknown>): Promise<boolean> {
  let waits = true;
  answeredSoon(request).catch((failure) => {
    waits = !(failure instanceof NoAnswerError);
  });
  await jest.advanceTimersByTimeAsync(ms);
  return waits;
}

test("over a network that leads nowhere only the first wait is long, until an answer comes after all", async () => {
  let answerLate = () => {};
  const late = new Promise<void>((resolve) => {
    answerLate = resolve;
  });
  const never = new Promise(() => {});
  expect(await waitsAfter(PATIENCE_MS - 1, late)).toBe(true);
  await jest.advanceTimersByTimeAsync(1);
  expect(isConnectionSilent()).toBe(true);
  expect(await waitsAfter(SHORT_PATIENCE_MS, never)).toBe(false);

  answerLate();
  await jest.advanceTimersByTimeAsync(0);
  expect(isConnectionSilent()).toBe(false);
  expect(await waitsAfter(SHORT_PATIENCE_MS, never)).toBe(true);
});
