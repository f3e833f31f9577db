/*
 * Lets a request that never settles grow as old as the patience on fake timers, then asks again.
 */
import { PATIENCE_MS } from "@/platform/network/silent-connection";
import { askOnce } from "./ask-once";

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test("a request that died with its connection keeps nobody from the answer to the next", async () => {
  const ask = jest.fn<Promise<string>, []>(() => new Promise(() => {}));
  const asked = askOnce(ask);
  const first = asked();
  expect(asked()).toBe(first);
  // Exactly the patience is enough: an open request is shared only while younger.
  await jest.advanceTimersByTimeAsync(PATIENCE_MS);
  ask.mockResolvedValue("me");
  expect(await asked()).toBe("me");
  expect(ask).toHaveBeenCalledTimes(2);
});
