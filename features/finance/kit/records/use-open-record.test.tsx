/*
 * Exercises the hook that remembers which record's sheet is open. The cases cover the two moments
 * when that memory could go wrong: an answer that arrives late, and a list that no longer holds
 * the open record.
 */
import { act, renderHook } from "@testing-library/react-native";
import { useOpenRecord } from "./use-open-record";

const [first, second] = [{ id: "first" }, { id: "second" }];

test("a saved write closes its own sheet, but leaves the entries of another one", async () => {
  const { result } = await renderHook(() => useOpenRecord<{ id: string }>("first"));
  await act(() => result.current.hostOf("first").onChanged());
  expect(result.current.openId).toBeNull();

  // The answer for the first one comes once the second is open.
  await act(() => result.current.open("second"));
  // The id now open is "second", so the callback made for "first" must change nothing.
  await act(() => result.current.hostOf("first").onChanged());
  expect(result.current.openId).toBe("second");
});

test("an open record stays when the newest list lacks it, until it is closed", async () => {
  const { result, rerender } = await renderHook(
    ({ listed }: { listed: { id: string }[] }) => {
      // `shown` is called while rendering, as a section would do it, because it stores the row it
      // finds.
      const record = useOpenRecord<{ id: string }>();
      return { ...record, row: record.shown(listed) };
    },
    { initialProps: { listed: [first, second] } },
  );
  await act(() => result.current.open("first"));
  await rerender({ listed: [second] });
  expect(result.current.row).toBe(first);
  await act(() => result.current.close());
  expect(result.current.row).toBeNull();
});
