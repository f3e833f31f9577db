import { act, renderHook } from "@testing-library/react-native";
import { createFinanceAttemptCore } from "@/features/finance/kit/attempt/attempt-core";
import { useOpenRecord } from "./use-open-record";

const [first, second] = [{ id: "first" }, { id: "second" }];

test("a saved write closes its own sheet and starts the lists anew, but leaves the entries of another one", async () => {
  const { result } = await renderHook(() => useOpenRecord<{ id: string }>(7, "first"));
  expect(result.current.shown([first, second])).toBe(first);
  await act(() => result.current.hostOf("first").onChanged());
  expect([result.current.openId, result.current.changes, result.current.signal]).toEqual([null, 1, 7]);

  // The answer for the first one comes once the second is open.
  await act(() => result.current.open("second"));
  await act(() => result.current.hostOf("first").onChanged());
  expect([result.current.openId, result.current.changes, result.current.signal]).toEqual(["second", 1, 8]);
});

test("a refused record stays open when the newest list lacks it, until it is closed", async () => {
  const { result } = await renderHook(() => useOpenRecord<{ id: string }>());
  await act(() => result.current.open("first"));
  expect(result.current.shown([second])).toBeNull();
  await act(() => result.current.hostOf("first", first).onRefresh());
  expect([result.current.shown([second]), result.current.signal]).toEqual([first, 1]);
  await act(() => result.current.close());
  await act(() => result.current.open("first"));
  expect(result.current.shown([second])).toBeNull();
});

test("who leaves an unclear request finds the lists read again", async () => {
  const form = createFinanceAttemptCore({ accountId: "account", businessId: "gym", command: "supplier-bill", targetId: "new" });
  const { result } = await renderHook(() => useOpenRecord());
  const closeForm = () => act(() => result.current.close());
  await closeForm();
  expect(result.current.signal).toBe(0);
  await form.send({}, [], () => Promise.reject(new TypeError("Network request failed")));
  await closeForm();
  expect(result.current.signal).toBe(1);
  form.startNew();
});

test("a section that opens while a request is under way reads its lists again after the answer", async () => {
  const form = createFinanceAttemptCore({ accountId: "account", businessId: "gym", command: "payment-confirm", targetId: "first" });
  let answer = () => {};
  const sent = form.send({}, [], () => new Promise<void>((resolve) => (answer = resolve)));
  const { result } = await renderHook(() => useOpenRecord());
  expect(result.current.signal).toBe(0);
  await act(async () => {
    answer();
    await sent;
  });
  expect(result.current.signal).toBe(1);
});
