/*
 * Checks the count that a warned sign-out names, and that it asks again when the count has grown.
 * The outbox is mocked to a chosen total, while saves under way are counted by the real module.
 */
import { act, renderHook } from "@testing-library/react-native";
import { readUnsentOutboxSummary } from "@/data/outbox/outbox-db";
import { countSave } from "@/data/saves/saves-under-way";
import { useWarnedSignOut } from "./warned-sign-out";

jest.mock("@/data/outbox/outbox-db", () => ({ readUnsentOutboxSummary: jest.fn() }));

const count = (total: number) => jest.mocked(readUnsentOutboxSummary).mockResolvedValue({ total, scopes: [] });

test("a save that is still on its way to the server is named as well", async () => {
  count(1);
  let answer = () => {};
  // Stays under way until answer is called, so the first request finds 1 in the outbox and 1 on
  // its way: 2. Once it has settled, only the 1 is left.
  const save = countSave(new Promise<void>((resolve) => (answer = resolve)));
  const { result } = await renderHook(() => useWarnedSignOut({ signOut: async () => undefined, onSignedOut: () => undefined }));
  await act(async () => result.current.requestSignOut());
  expect(result.current.pending).toBe(2);
  answer();
  await save;
  await act(async () => result.current.requestSignOut());
  expect(result.current.pending).toBe(1);
});

test("a sign-out discards no more saves than it has named", async () => {
  const signOut = jest.fn(async () => undefined);
  const { result } = await renderHook(() => useWarnedSignOut({ signOut, onSignedOut: () => undefined }));

  count(1);
  await act(async () => result.current.requestSignOut());
  expect(result.current.pending).toBe(1);
  // One was still on its way to the server while the question stood.
  count(2);
  await act(async () => result.current.confirmSignOut());
  // The person agreed to 1 but there are 2 now, so signOut is not called and the new count is
  // shown. The second confirmation matches it and goes through.
  expect([result.current.pending, signOut.mock.calls.length]).toEqual([2, 0]);
  await act(async () => result.current.confirmSignOut());
  expect([result.current.pending, signOut.mock.calls.length]).toEqual([null, 1]);
});
