/*
 * Drives the live read of a section through its hook and checks what it shows after answers,
 * failures, saves, new keys and the return of the network. Loads are mostly answered by hand, so
 * that a test decides what happens between the start of a read and its end. Loads are numbered
 * from 0 in the order of their calls, which tells whether a read was started, dropped or followed
 * by one more. The phone's state is mocked, while saves and answers are reported to the real
 * modules, which the hooks of a test share.
 */
import { act, renderHook } from "@testing-library/react-native";
import { NavigationContext } from "expo-router/react-navigation";
import { type ComponentProps, useLayoutEffect } from "react";
import { noteChange, noteOutdated, noteSave } from "@/api/saves";
import { type NetworkState, readNetworkState } from "@/platform/network/network-state";
import { noteAnswer, noteNoAnswer } from "@/platform/network/silent-connection";
import { ScreenEntries } from "@/ui/forms/screen-entries";
import { useOnlineQuery } from "./online-query";

// The application stays in front and the network never reports a change here, so neither of them
// can start a read that a test doesn't expect.
jest.mock("@/platform/device/application-state", () => ({ isInForeground: () => true, subscribeForeground: () => () => {} }));
jest.mock("@/platform/network/network-state", () => ({ readNetworkState: jest.fn(), subscribeNetworkState: () => () => {} }));

const network = jest.mocked(readNetworkState);
const ONLINE: NetworkState = { connected: true, internetReachable: true };
const UNKNOWN: NetworkState = { connected: null, internetReachable: null };

// The reset also drops what a test has set for the network, so each one starts with a phone that
// is online.
beforeEach(() => network.mockReset().mockResolvedValue(ONLINE));

/** A load whose answers are given by hand, in any order. */
function heldLoads() {
  // The place in this list is the number of the call: `loads[1]` belongs to the second read, even
  // if it is answered after the third.
  const loads: { resolve: (data: string) => void; reject: (error: unknown) => void }[] = [];
  const load = jest.fn(() => new Promise<string>((resolve, reject) => loads.push({ resolve, reject })));
  return { load, answer: (index: number, data: string) => act(async () => loads[index]!.resolve(data)), loads };
}

test.each([
  { rule: "401 is an ended session", error: { status: 401 }, after: ONLINE, status: "session-expired" },
  { rule: "403 is missing access", error: { code: "FORBIDDEN" }, after: ONLINE, status: "no-access" },
  { rule: "any other answer is the server's fault", error: { status: 409 }, after: UNKNOWN, status: "server" },
  { rule: "no answer with a connection is the server's fault", error: new TypeError("failed"), after: ONLINE, status: "server" },
  { rule: "no answer and nothing known is offline", error: new TypeError("failed"), after: UNKNOWN, status: "offline" },
])("$rule", async ({ error, after, status }) => {
  // The network changes only once the load has failed. The check before the load still sees a
  // connection, so the load is tried, and the check after the failure sees `after`, which decides
  // between "offline" and "server" where no answer came.
  const { result } = await renderHook(() => useOnlineQuery(() => Promise.reject(error).finally(() => network.mockResolvedValue(after)), []));
  expect(result.current).toMatchObject({ status, data: null, refreshing: false });
});

// One flag that is false is enough, whatever the other says. With null in place of false the load
// would be tried.
test.each([
  { connected: false, internetReachable: null },
  { connected: true, internetReachable: false },
])("a phone known to be offline makes no call: %j", async (state) => {
  network.mockResolvedValue(state);
  const load = jest.fn();
  const { result } = await renderHook(() => useOnlineQuery(load, []));
  expect(result.current.status).toBe("offline");
  expect(load).not.toHaveBeenCalled();
});

test("a reload keeps ready data until its outcome, and a failed one drops it", async () => {
  const { load, answer, loads } = heldLoads();
  const { result } = await renderHook(() => useOnlineQuery(load, []));
  const { reload } = result.current;
  await answer(0, "old");
  await act(async () => reload());
  expect(result.current).toMatchObject({ status: "ready", data: "old", refreshing: true });
  await answer(1, "new");
  // Naming `reload` here also checks that it is still the very function taken from the first
  // result.
  expect(result.current).toMatchObject({ status: "ready", data: "new", refreshing: false, reload });

  await act(async () => reload());
  await act(async () => loads[2]!.reject({ status: 500 }));
  expect(result.current).toMatchObject({ status: "server", data: null, refreshing: false });
  // Only ready data stays during a reload. The failure before has dropped it, so this one goes
  // back to "loading".
  await act(async () => reload());
  expect(result.current).toMatchObject({ status: "loading", data: null, refreshing: true });
});

test("a failed reload takes away nothing while something is entered on the screen, unless the server refuses it", async () => {
  const { load, answer, loads } = heldLoads();
  // One entry that says it is held is enough for the screen to count as having something entered.
  const entries = new Set([{ isHeld: () => true, show: () => {} }]);
  const { result } = await renderHook(() => useOnlineQuery(load, []), {
    wrapper: ({ children }) => <ScreenEntries value={entries}>{children}</ScreenEntries>,
  });
  await answer(0, "old");
  // The order matters: the 500 leaves "old" standing, so that the 403 again meets ready data and
  // shows that a refusal takes it away all the same.
  for (const [status, shown] of [
    [500, "ready"],
    [403, "no-access"],
  ] as const) {
    await act(async () => result.current.reload());
    await act(async () => loads.at(-1)!.reject({ status }));
    expect(result.current).toMatchObject({ status: shown, refreshing: false });
  }
});

test("under new keys neither the old data nor a late answer of the old run ever shows", async () => {
  const { load, answer } = heldLoads();
  const shown: unknown[] = [];
  const { result, rerender } = await renderHook(
    ({ gym }: { gym: string }) => {
      const state = useOnlineQuery(load, [gym]);
      // Noted while drawing, so that even a pass which React throws away at once is caught. In
      // that pass the hook still holds the result of the old keys and must give the known one
      // instead.
      shown.push([gym, state.data]);
      return state;
    },
    { initialProps: { gym: "a" } },
  );
  await answer(0, "of a");
  await act(async () => result.current.reload());
  await rerender({ gym: "b" });
  expect(result.current).toMatchObject({ status: "loading", refreshing: false });
  // Load 1 is the reload under "a", still open when "b" started load 2. Its run is no longer the
  // newest, so its answer is dropped.
  await answer(1, "late, of a");
  await answer(2, "of b");
  expect(result.current.data).toBe("of b");
  expect(shown).not.toContainEqual(["b", expect.stringContaining("of a")]);
  expect(load).toHaveBeenCalledTimes(3);
});

const save = () => act(() => noteSave(async () => undefined));
/**
 * The save got no answer, so it may or may not have landed, and the data has to be read again. The
 * error is caught here because `noteSave` passes it on.
 */
const saveInVain = () => act(() => noteSave(() => Promise.reject(new Error("no answer"))).catch(() => undefined));

test("after a save that may have changed it the data is read again, unseen, and stays when that fails, unless the server refuses it", async () => {
  const { load, answer, loads } = heldLoads();
  const { result } = await renderHook(() => useOnlineQuery(load, []));
  await answer(0, "old");
  await saveInVain();
  expect(result.current).toMatchObject({ status: "ready", data: "old", refreshing: false });
  await answer(1, "new");
  expect(result.current.data).toBe("new");

  // Load 2 is an unseen read: its 500 leaves "new" on the screen, while the 403 of load 3 means
  // that the data may no longer be shown.
  await saveInVain();
  await act(async () => loads[2]!.reject({ status: 500 }));
  expect(result.current).toMatchObject({ status: "ready", data: "new" });
  await saveInVain();
  await act(async () => loads[3]!.reject({ status: 403 }));
  expect(result.current.status).toBe("no-access");
});

test("on a slow phone, where something changes again before the next unseen read has begun, its failure takes nothing away either", async () => {
  const { load, answer, loads } = heldLoads();
  let isSlow = false;
  const { result } = await renderHook(() => {
    useLayoutEffect(() => {
      // A layout effect runs before the effect that starts the ordered read. The change thus
      // arrives when that read is ordered but not yet begun, and must not turn it into one whose
      // failure is seen.
      if (isSlow) noteChange();
      isSlow = false;
    });
    return useOnlineQuery(load, []);
  });
  await answer(0, "old");
  await saveInVain();
  await saveInVain();
  isSlow = true;
  await answer(1, "new");
  for (const read of loads.slice(2)) await act(async () => read.reject({ status: 500 }));
  // If one more read has followed, this fails it too. If not, it is the promise already rejected
  // above, and a second rejection does nothing.
  await act(async () => loads.at(-1)!.reject({ status: 500 }));
  expect(result.current).toMatchObject({ status: "ready", data: "new" });
});

test("what staff have saved may be missing where it can't be read again, until it can: nothing goes for it", async () => {
  const { load, answer, loads } = heldLoads();
  const { result } = await renderHook(() => useOnlineQuery(load, []));
  // The save comes while load 0 is open, so its answer may be too old. It is shown, and load 1
  // follows by itself; when that fails, the save may be missing.
  await save();
  await answer(0, "read before the save had landed");
  await act(async () => loads[1]!.reject({ status: 429 }));
  expect(result.current).toMatchObject({ status: "ready", lacksSave: true });
  await act(async () => result.current.reload());
  await act(async () => loads[2]!.reject({ status: 500 }));
  expect(result.current).toMatchObject({ status: "server", lacksSave: true });
  await saveInVain();
  await answer(3, "with the save");
  expect(result.current.lacksSave).toBe(false);
  // A save that failed is not announced as missing, though it starts a read like any other. Only
  // one that went through sets `lacksSave` when that read fails.
  await saveInVain();
  await act(async () => loads[4]!.reject({ status: 500 }));
  expect(result.current).toMatchObject({ data: "with the save", lacksSave: false });
});

test("it may be missing as well where it is not read again soon, also by an answer from before it", async () => {
  jest.useFakeTimers();
  const { load, answer } = heldLoads();
  const { result } = await renderHook(() => useOnlineQuery(load, []));
  const pass = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));
  await answer(0, "old");
  await act(async () => noteChange());
  await pass(10_000);
  await save();
  // The two steps enclose the limit: after 2.9 seconds nothing is said yet, after 3.1 seconds the
  // save counts as possibly missing, though load 1 is still open and nothing has failed.
  await pass(2_900);
  expect(result.current.lacksSave).toBe(false);
  await pass(200);
  expect(result.current).toMatchObject({ status: "ready", data: "old", lacksSave: true });
  // Load 1 was asked for because of the earlier change, before the save, so its answer can't prove
  // that the save is in it. Load 2, which follows, can.
  await answer(1, "old");
  expect(result.current.lacksSave).toBe(true);
  await answer(2, "with the save");
  expect(result.current.lacksSave).toBe(false);
  jest.useRealTimers();
});

test("it may also be missing where it was made on another screen", async () => {
  const { load, answer, loads } = heldLoads();
  let isInFront = true;
  const listeners: Record<string, () => void> = {};
  const addListener = (event: string, listener: () => void) => {
    listeners[event] = listener;
    return () => {};
  };
  // Only the two members that are needed here are given, hence the cast.
  const navigation = { isFocused: () => isInFront, addListener } as unknown as ComponentProps<typeof NavigationContext>["value"];
  const { result } = await renderHook(() => useOnlineQuery(load, []), {
    wrapper: ({ children }) => <NavigationContext value={navigation}>{children}</NavigationContext>,
  });
  const turn = (to: "focus" | "blur") => {
    // Set before the listener is called, so that `isFocused` already agrees with the event.
    isInFront = to === "focus";
    return act(async () => listeners[to]!());
  };
  await answer(0, "old");
  await turn("blur");
  await save();
  // A screen that is not in front reads nothing for a save. It catches up on its return, with load
  // 1.
  expect(load).toHaveBeenCalledTimes(1);
  await turn("focus");
  await act(async () => loads[1]!.reject({ status: 500 }));
  expect(result.current.lacksSave).toBe(true);
});

test("a save whose answer one section has taken over is missing in none, but the one before it is", async () => {
  const [changed, beside] = [heldLoads(), heldLoads()];
  const { result } = await renderHook(() => [useOnlineQuery(changed.load, []), useOnlineQuery(beside.load, [])] as const);
  const failBoth = async (place: number) => {
    for (const { loads } of [changed, beside]) await act(async () => loads[place]!.reject({ status: 500 }));
    return result.current.map(({ lacksSave }) => lacksSave);
  };
  for (const { answer } of [changed, beside]) await answer(0, "old");
  await save();
  // `amend` reports the save as shown for all sections, not just its own. So the second one lacks
  // nothing either, though its read fails as well.
  await act(async () => result.current[0].amend(() => "with the save"));
  expect(await failBoth(1)).toEqual([false, false]);
  expect(result.current[0].data).toBe("with the save");
  await save();
  expect(await failBoth(2)).toEqual([true, true]);
  await save();
  await act(async () => result.current[0].amend(() => "with the last save"));
  // The last save was taken over, but the one before it was in no answer yet. Showing a later save
  // doesn't settle an earlier one.
  expect(await failBoth(3)).toEqual([true, true]);
});

test("what the answer of a save says stands at once, and a read from before the save doesn't undo it", async () => {
  const { load, answer } = heldLoads();
  const { result } = await renderHook(() => useOnlineQuery(load, []));
  await answer(0, "version 1");
  await act(async () => result.current.reload());
  await save();
  await act(async () => result.current.amend(() => "version 2"));
  expect(result.current.data).toBe("version 2");
  // Load 1 was begun before the save and the amendment, so its answer is passed over and "version
  // 2" stays. Load 2 begins after both and is believed again.
  await answer(1, "version 1");
  expect(result.current.data).toBe("version 2");
  await answer(2, "version 3");
  expect(result.current.data).toBe("version 3");
});

test("a read that a save has met under way is not overtaken: one more follows, however many saves there were", async () => {
  const { load, answer } = heldLoads();
  const { result } = await renderHook(() => useOnlineQuery(load, []));
  await save();
  // A save during a run only marks it as outdated, and a second one sets the same mark. So two
  // saves lead to one more read, not two.
  await save();
  expect(load).toHaveBeenCalledTimes(1);
  await answer(0, "read before the saves had landed");
  expect(load).toHaveBeenCalledTimes(2);
  await answer(1, "new");
  expect(result.current.data).toBe("new");
  expect(load).toHaveBeenCalledTimes(2);
});

test("after a sync only that is read again which was asked for before it", async () => {
  let now = 0;
  // Each reading is one higher than the last, so no two moments are equal and before and after
  // can't be confused.
  const clock = jest.spyOn(performance, "now").mockImplementation(() => ++now);
  const { load, answer } = heldLoads();
  const { result } = await renderHook(() => useOnlineQuery(load, []));
  await answer(0, "old");
  const since = performance.now();
  // The first call finds a read begun before `since` and starts load 1. The second finds load 1,
  // begun after it, which is new enough. So does the one after the answer, and the count stays at
  // 2.
  for (const _ of ["the sync", "another screen's"]) await act(async () => noteOutdated(since));
  expect(load).toHaveBeenCalledTimes(2);
  await answer(1, "new");
  await act(async () => noteOutdated(since));
  expect([result.current.data, load.mock.calls.length]).toEqual(["new", 2]);
  clock.mockRestore();
});

describe("what got no answer is read again once the network answers", () => {
  const answered = () => {
    // An answer counts as the network's return only after a silence, so the silence is noted
    // first.
    noteNoAnswer("any");
    noteAnswer("any");
  };
  /** Whoever has just heard of an answer hears of the next one a little later. */
  const pass = () => act(() => jest.advanceTimersByTimeAsync(60_000));
  beforeEach(() => jest.useFakeTimers());
  afterEach(() => jest.useRealTimers());

  test("and then no more", async () => {
    const load = jest.fn().mockRejectedValueOnce(new TypeError("failed")).mockResolvedValue("there");
    const { result } = await renderHook(() => useOnlineQuery(load, []));
    expect(result.current.status).toBe("server");
    await act(async () => answered());
    await pass();
    expect(result.current.data).toBe("there");
    // Nothing is left without an answer now, so the same news of the network must start no third
    // load.
    await act(async () => answered());
    await pass();
    expect(load).toHaveBeenCalledTimes(2);
  });

  test("also without a word from the network: one of all asks now and then, and its answer wakes the others", async () => {
    const loads = [0, 1, 2].map(() => jest.fn().mockRejectedValue(new TypeError("failed")));
    const { result } = await renderHook(() => loads.map((load) => useOnlineQuery(load, [])));
    const asked = () => loads.reduce((sum, { mock }) => sum + mock.calls.length, 0);
    await pass();
    await pass();
    // Three of the eleven are the first loads of the three sections, which leaves at most eight
    // for two minutes of asking. Sections that each kept asking on their own would soon go beyond
    // that.
    expect(asked()).toBeLessThanOrEqual(3 + 4 + 2 + 2);
    for (const load of loads) load.mockResolvedValue("there");
    await act(() => jest.advanceTimersByTimeAsync(30_000));
    expect(result.current.map(({ data }) => data)).toEqual(["there", "there", "there"]);
    const sent = asked();
    // Once all three have their data the asking has to stop, or a screen left open would go on
    // sending.
    await pass();
    expect(asked()).toBe(sent);
  });
});
