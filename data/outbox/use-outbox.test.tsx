/*
 * Checks when the outbox hooks read again and what they show after a failed read. The reads are
 * mocked with answers queued in order, so the value on screen tells how many reads have taken
 * place.
 */
import { act, renderHook, waitFor } from "@testing-library/react-native";
import { sendSyncStatus } from "@/data/local/sync/sync-state";
import { readOutboxCountsForScope, readOutboxOrFail } from "./outbox-db";
import type { OutboxItem } from "./outbox-item";
import { useOutboxCounts, useOutboxList } from "./use-outbox";

jest.mock("./outbox-db", () => ({ readOutboxCountsForScope: jest.fn(), readOutboxOrFail: jest.fn() }));

const counts = jest.mocked(readOutboxCountsForScope);
const list = jest.mocked(readOutboxOrFail);

const synced = (businessId: string) => act(async () => sendSyncStatus({ scope: { accountId: "staff", businessId }, status: "up-to-date", lastSyncedAtMs: 1 }));

test("the counts follow the syncs of their own gym", async () => {
  counts
    .mockResolvedValueOnce({ pending: 1, sending: 0, needsAttention: 0, done: 0 })
    .mockResolvedValue({ pending: 0, sending: 0, needsAttention: 2, done: 0 });
  const { result } = await renderHook(() => useOutboxCounts("staff", "north"));
  await waitFor(() => expect(result.current?.pending).toBe(1));
  // Had this sync of another gym caused a read, the second answer would have been taken and
  // pending would be 0.
  await synced("south");
  expect(result.current?.pending).toBe(1);
  await synced("north");
  expect(result.current?.needsAttention).toBe(2);
});

test("saves that cannot be read are not an empty outbox", async () => {
  const item = { id: "one" } as OutboxItem;
  // Three reads in order: a failure on mounting, a success, and a failure after it.
  list.mockRejectedValueOnce(new Error("disk I/O error")).mockResolvedValueOnce([item]).mockRejectedValueOnce(new Error("disk I/O error"));
  const { result } = await renderHook(() => useOutboxList("staff", "north"));
  await waitFor(() => expect(result.current).toMatchObject({ status: "failed", items: [] }));
  await act(() => result.current.refresh());
  expect(result.current).toMatchObject({ status: "ready", items: [item] });
  await act(() => result.current.refresh());
  // The item of the earlier success stays, and only the status tells that the last read failed.
  expect(result.current).toMatchObject({ status: "failed", items: [item] });
});
