/*
 * Runs the two record hooks together with both readers mocked, so each test decides what the
 * server and this phone's copy answer and when. The saves and outbox modules are real: calling
 * `noteSave`, `noteChange` or `noteOutboxChange` is how a test sets off another read. The tests
 * then check which answer stands, how often each reader was called, and whether staff are told
 * that a save is not shown yet.
 */
import { act, renderHook } from "@testing-library/react-native";
import { noteChange, noteSave } from "@/api/saves";
import type { SnapshotStatus } from "@/data/local/readers";
import { noteOutboxChange } from "@/data/outbox/outbox-changes";
import { readLiveRecord } from "./read-live-record";
import { readSavedRecord } from "./read-saved-record";
import { useMemberRecord } from "./use-member-record";
import { useServerRecord } from "./use-server-record";

// Jest hoists these mocks above the imports, so the hooks load with them. The app counts as in the
// foreground throughout, and neither foreground nor network changes are ever reported, which
// leaves saves, outbox changes and timers to cause reads.
jest.mock("@/platform/device/application-state", () => ({ isInForeground: () => true, subscribeForeground: () => () => {} }));
jest.mock("@/platform/network/network-state", () => ({ subscribeNetworkState: () => () => undefined }));
jest.mock("./read-live-record", () => ({ readLiveRecord: jest.fn() }));
jest.mock("./read-saved-record", () => ({ readSavedRecord: jest.fn() }));

const live = jest.mocked(readLiveRecord);
const saved = jest.mocked(readSavedRecord);
/**
 * `never` fits any type, so a record can carry just the fields that the hooks touch here.
 */
const recordWith = (isLive: boolean, ...visitIds: string[]) =>
  ({ isLive, member: { id: "m" }, visits: visitIds.map((id) => ({ id })), unanswered: [] }) as never;
const ids = { accountId: "a", businessId: "gym", memberId: "m" };
const useRecord = ({ snapshot }: { snapshot: SnapshotStatus }) => useMemberRecord({ ...ids, snapshot, server: useServerRecord({ ...ids, mayAsk: true }) });

// The reset also drops call counts and answers queued with the `Once` variants, so the exact
// counts below start from zero in each test.
beforeEach(() => {
  live.mockReset().mockResolvedValue(recordWith(true, "visit"));
  saved.mockReset().mockResolvedValue({ record: recordWith(false, "visit"), sentAs: null });
});

test("a first sync has the copy of an open record read again once, when it has ended, and the server asked for nothing", async () => {
  const page = (cursor: string | null, snapshotInProgress: boolean): SnapshotStatus => ({
    hasSnapshot: cursor !== null,
    cursor,
    snapshotInProgress,
    lastSyncedAtMs: null,
    visitWindowStart: null,
  });
  // Without a snapshot the saved reader is not called at all. The first page makes `hasSnapshot`
  // true and causes its one call; the pages after it change nothing, as the cursor is held at null
  // while the sync runs.
  const { rerender } = await renderHook(useRecord, { initialProps: { snapshot: page(null, false) } });
  for (const cursor of ["1", "2", "3"]) await rerender({ snapshot: page(cursor, true) });
  expect([live.mock.calls.length, saved.mock.calls.length]).toEqual([1, 1]);
  // The end of the sync lets cursor "4" through, which is the second read of the copy. The
  // server's read does not depend on the snapshot and stays at one.
  await rerender({ snapshot: page("4", false) });
  expect([live.mock.calls.length, saved.mock.calls.length]).toEqual([1, 2]);
});

test("the live record stays without an answer, and has a visit that waits on this phone from the tap until the server's own stands there", async () => {
  const snapshot: SnapshotStatus = { hasSnapshot: true, cursor: "1", snapshotInProgress: false, lastSyncedAtMs: null, visitWindowStart: null };
  const { result } = await renderHook(() => useRecord({ snapshot }));
  // The save itself fails and its error is swallowed: all that is wanted is the new read that
  // follows any save.
  const readAgain = () => act(() => noteSave(() => Promise.reject(new Error("no answer"))).catch(() => undefined));
  const seen = () => result.current.record?.visits.map(({ id }) => id);
  saved.mockResolvedValue({ record: recordWith(false, "local:checkIn-1", "visit"), sentAs: null });
  await act(async () => noteOutboxChange());
  expect(seen()).toEqual(["local:checkIn-1", "visit"]);
  live.mockRejectedValue(new TypeError("Network request failed"));
  await readAgain();
  // The failed read neither replaces the live record nor shows up as a failure, and the waiting
  // visit is still joined to it.
  expect([result.current.record?.isLive, result.current.failure, seen()]).toEqual([true, null, ["local:checkIn-1", "visit"]]);

  // The phone's copy still holds `local:checkIn-1` at this point, so the expected single row shows
  // that the server's visit takes the place of its local twin.
  live.mockResolvedValue(recordWith(true, "checkIn-1", "visit"));
  await readAgain();
  expect(seen()).toEqual(["checkIn-1", "visit"]);
});

test.each([
  { record: "the live record, also when this phone's copy alone knows of it", isLive: true },
  { record: "the one without a network", isLive: false },
])("an invalidated visit is missing on $record, and a refused one is no visit, but listed", async ({ isLive }) => {
  // Two invalid visits that differ in their id: "wrong" has a server id and is dropped from both
  // lists, while "local:refused" is kept in `listedVisits` and missing only from `visits`.
  const visits = [{ id: "wrong", invalid: true, latestCorrectionId: "correction" }, { id: "local:refused", invalid: true }, { id: "visit" }];
  saved.mockResolvedValue({ record: { isLive: false, member: { id: "m" }, visits } as never, sentAs: null });
  // The server's "wrong" carries no invalid mark, so in this case the mark can only come from the
  // phone's copy.
  if (isLive) live.mockResolvedValue(recordWith(true, "wrong", "visit"));
  else live.mockRejectedValue(new TypeError("Network request failed"));
  const snapshot: SnapshotStatus = { hasSnapshot: true, cursor: "1", snapshotInProgress: false, lastSyncedAtMs: null, visitWindowStart: null };
  const { result } = await renderHook(() => useRecord({ snapshot }));
  expect(result.current.record).toMatchObject({ isLive, visits: [{ id: "visit" }], listedVisits: [{ id: "local:refused" }, { id: "visit" }] });
});

test("what a save has answered is in the record before that is read again, and never in the next member's", async () => {
  live.mockImplementation(async (_gym, id) => ({ isLive: true, member: { id }, notes: [], unanswered: [] }) as never);
  const { result, rerender } = await renderHook((memberId: string) => useServerRecord({ businessId: "gym", memberId, mayAsk: true }), { initialProps: "m" });
  // Taken while "m" is open and kept across the rerender, like a save that was started for one
  // member and answers after the next is opened.
  const { amend } = result.current;
  const answer = () => act(async () => amend((record) => ({ ...record, notes: [{ id: "note" }] as never })));
  const notes = () => (result.current.live.status === "ready" ? result.current.live.record.notes : null);
  await answer();
  expect(notes()).toEqual([{ id: "note" }]);
  await rerender("next");
  await answer();
  // An empty list, not null, so the next member's record is loaded and the late change has passed
  // it by.
  expect(notes()).toEqual([]);
});

test("a saved note stays in the record when a read from before it ends late and the next one gets no notes", async () => {
  const recordOf = (facts: object) => ({ isLive: true, member: { id: "m" }, unanswered: [], ...facts }) as never;
  live.mockResolvedValueOnce(recordOf({ notes: [] }));
  const { result } = await renderHook(() => useServerRecord({ businessId: "gym", memberId: "m", mayAsk: true }));
  // A placeholder until the promise below is made; its executor runs at once and puts the real
  // resolver here.
  let answerLate = (_record: never) => {};
  live.mockReturnValueOnce(new Promise((resolve) => (answerLate = resolve)));
  // Later reads repeat whatever `readLast` holds, as the real reader does for a panel without an
  // answer. The note can therefore survive only if it was kept there.
  live.mockImplementation(async (_gym, _member, readLast) => recordOf({ ...readLast!(), unanswered: [() => Promise.reject(new Error("no answer"))] }));
  await act(async () => noteChange());
  await act(() => noteSave(async () => undefined));
  await act(async () => result.current.amend((record) => ({ ...record, notes: [{ id: "note" }] as never })));
  // This answer was asked for before the save. As the record has been amended and the count of
  // saves has grown since, it must not become the last known one, or the third read would repeat
  // its empty notes.
  await act(async () => answerLate(recordOf({ notes: [] })));
  expect([live.mock.calls.length, result.current.live]).toMatchObject([3, { record: { notes: [{ id: "note" }] } }]);
});

test("a panel without an answer is asked for until there is one, and staff hear meanwhile that what they saved is recorded", async () => {
  jest.useFakeTimers();
  // The first ask fails and later ones succeed, so the panel has to be asked at least twice.
  const readPayments = jest.fn().mockRejectedValueOnce(new Error("no answer")).mockResolvedValue({ payments: "with the new one" });
  live.mockResolvedValueOnce({ isLive: true, member: { id: "m" }, payments: "old", unanswered: [] } as never);
  live.mockImplementation(async (_gym, _member, readLast) => ({ isLive: true, member: { id: "m" }, ...readLast!(), unanswered: [readPayments] }) as never);
  const { result } = await renderHook(() => useServerRecord({ businessId: "gym", memberId: "m", mayAsk: true }));
  const payments = () => [result.current.live.status === "ready" && result.current.live.record.payments, result.current.lacksSave];
  expect(payments()).toEqual(["old", false]);
  await act(() => noteSave(async () => undefined));
  // The second read repeats the old payments and leaves the panel unanswered, so the record is
  // only known to cover the saves before this one.
  expect(payments()).toEqual(["old", true]);
  const pass = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));
  await pass(2_000);
  await pass(4_000);
  expect(payments()).toEqual(["with the new one", false]);
  const asked = readPayments.mock.calls.length;
  // Once answered, the panel leaves `unanswered`, so a further minute brings neither another ask
  // nor another read of the record.
  await pass(60_000);
  expect([readPayments.mock.calls.length, live.mock.calls.length]).toEqual([asked, 2]);
  // Whatever can't be read from here on has the save.
  readPayments.mockRejectedValue(new Error("no answer"));
  // The panel fails again, but the payments repeated here were read after the save, so nothing is
  // reported as lacking.
  await act(async () => noteChange());
  expect(payments()).toEqual(["with the new one", false]);
  jest.useRealTimers();
});
