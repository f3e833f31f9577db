/*
 * Renders the outbox and access hooks over mocked database reads and a mocked account binding.
 * Sync events and the session epoch are the real ones, so the tests drive the hooks as the
 * application does: they send a status or end the session, then look at the result.
 */
import { act, renderHook, waitFor } from "@testing-library/react-native";
import { endStaffSession } from "@/api/session-epoch";
import { confirmOnlineSessionAccount } from "@/data/local/scope-wipes";
import { sendSyncStatus } from "@/data/local/sync-state";
import { type SignedInAccount, useOutboxCounts, useOutboxList, useScopeAccess } from "./hooks";
import { readOutboxCountsForScope, readOutboxOrFail, readScopeForBusiness } from "./outbox-db";
import type { OutboxItem } from "./outbox-item";

jest.mock("./outbox-db", () => ({ readOutboxCountsForScope: jest.fn(), readOutboxOrFail: jest.fn(), readScopeForBusiness: jest.fn() }));
jest.mock("@/data/local/scope-wipes", () => ({ confirmOnlineSessionAccount: jest.fn() }));

const counts = jest.mocked(readOutboxCountsForScope);
const list = jest.mocked(readOutboxOrFail);
const lastScope = jest.mocked(readScopeForBusiness);

/**
 * The asynchronous `act` lets the read that the event starts finish before the test goes on.
 */
const synced = (businessId: string) => act(async () => sendSyncStatus({ scope: { accountId: "staff", businessId }, status: "up-to-date", lastSyncedAtMs: 1 }));

test("the counts follow the syncs of their own gym", async () => {
  // Only the first read gives one pending save. Any further read would change the result, so the
  // unchanged count after the event for "south" shows that none took place.
  counts
    .mockResolvedValueOnce({ pending: 1, sending: 0, needsAttention: 0, done: 0 })
    .mockResolvedValue({ pending: 0, sending: 0, needsAttention: 2, done: 0 });
  const { result } = await renderHook(() => useOutboxCounts("staff", "north"));
  await waitFor(() => expect(result.current?.pending).toBe(1));
  await synced("south");
  expect(result.current?.pending).toBe(1);
  await synced("north");
  expect(result.current?.needsAttention).toBe(2);
});

test("saves that cannot be read are not an empty outbox", async () => {
  const item = { id: "one" } as OutboxItem;
  // Three reads in order: a failure with nothing read before, a success, and a failure after it.
  // The last must keep the item on show.
  list.mockRejectedValueOnce(new Error("disk I/O error")).mockResolvedValueOnce([item]).mockRejectedValueOnce(new Error("disk I/O error"));
  const { result } = await renderHook(() => useOutboxList("staff", "north"));
  await waitFor(() => expect(result.current).toMatchObject({ status: "failed", items: [] }));
  await act(() => result.current.refresh());
  expect(result.current).toMatchObject({ status: "ready", items: [item] });
  await act(() => result.current.refresh());
  expect(result.current).toMatchObject({ status: "failed", items: [item] });
});

test.each([
  {
    rule: "a member of the gym works live",
    answer: { accountId: "staff", memberBusinessIds: ["north"] },
    state: { status: "ready", accountId: "staff", online: true },
  },
  { rule: "others do not get in", answer: { accountId: "staff", memberBusinessIds: [] }, state: { status: "denied" } },
  { rule: "nor does whom the server refuses", answer: { status: 403 }, state: { status: "denied" } },
  {
    rule: "without a server the phone's last gym opens",
    answer: { status: 503 },
    last: "north",
    state: { status: "ready", accountId: "staff", online: false },
  },
  { rule: "and no other", answer: new TypeError("no network"), state: { status: "failed" } },
])("$rule", async ({ answer, last, state }) => {
  // Set in every case, as the mock keeps its value from one case to the next.
  lastScope.mockResolvedValue(last ? { accountId: "staff", businessId: last } : null);
  // Made outside the rendered callback, so it stays the same function over all renders. A new one
  // each time would start the check again and leave the state at "loading".
  const readMe = async () => {
    // Answers without an account stand for failures and are thrown as they are, some as plain
    // objects with a status.
    if (!("accountId" in answer)) throw answer;
    return answer as SignedInAccount;
  };
  const { result } = await renderHook(() => useScopeAccess({ businessId: "north", readMe }));
  await waitFor(() => expect(result.current).toEqual(state));
});

test("an answer that a sign-out has overtaken binds the phone to nobody", async () => {
  // The cases before this one have bound accounts, so their calls are cleared first.
  const bind = jest.mocked(confirmOnlineSessionAccount).mockClear();
  const signOutMeanwhile = async () => {
    // The session ends after the hook has noted the epoch and before the answer arrives, which is
    // the order that the check guards against.
    endStaffSession();
    return { accountId: "before", memberBusinessIds: [] };
  };
  const { result } = await renderHook(() => useScopeAccess({ businessId: "north", readMe: signOutMeanwhile }));
  // "denied" follows from the empty list of gyms alone; that nobody was bound needs the
  // expectation below.
  await waitFor(() => expect(result.current).toEqual({ status: "denied" }));
  expect(bind).not.toHaveBeenCalled();
});
