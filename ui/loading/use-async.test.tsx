/*
 * Renders `useAsync` and `useAnswer` alone and checks the states they give as reads end well,
 * badly, late or out of order. Most tests take their loads from `heldLoads` and settle them by
 * index, so the test decides when each answer comes. One test uses mocked loads under fake timers
 * instead, to count how often a read is repeated. The foreground and network mocks never report a
 * change, so a repeat has to come from a timer, a reload or `tellAnswered`.
 */
import { act, renderHook } from "@testing-library/react-native";
import { tellAnswered } from "@/platform/network/silent-connection";
import { useAnswer, useAsync } from "./use-async";

jest.mock("@/platform/device/application-state", () => ({ isInForeground: () => true, subscribeForeground: () => () => {} }));
jest.mock("@/platform/network/network-state", () => ({ subscribeNetworkState: () => () => {} }));

/** Loads whose answers are given by hand, in any order. */
function heldLoads() {
  // Grows by one with each call of `load`, so an index is the number of a run: 0 is the first
  // read, 1 the one after it. Settling a run that has not begun throws.
  const answers: { resolve: (data: string) => void; reject: (error: unknown) => void }[] = [];
  const load = () => new Promise<string>((resolve, reject) => answers.push({ resolve, reject }));
  const answer = (index: number, data: string) => act(async () => answers[index]!.resolve(data));
  const fail = (index: number, error: unknown) => act(async () => answers[index]!.reject(error));
  return { load, answer, fail };
}

test("a reload keeps ready data on screen, but not a failure", async () => {
  const { load, answer, fail } = heldLoads();
  const { result } = await renderHook(() => useAsync(load, []));
  const { reload } = result.current;
  await answer(0, "old");
  await act(async () => reload());
  // Functions are equal here only when they are identical, so this also checks that `reload` is
  // still the one from the first drawing.
  expect(result.current).toEqual({ status: "ready", data: "old", reload });
  await fail(1, "a plain text");
  expect(result.current).toEqual({ status: "error", message: "Something went wrong.", reload });
  await act(async () => reload());
  expect(result.current.status).toBe("loading");
  await fail(2, new Error("No such gym."));
  expect(result.current).toMatchObject({ status: "error", message: "No such gym." });
});

test("under a new key neither the old data nor a late answer for the old one ever shows", async () => {
  const { load, answer } = heldLoads();
  const drawn: string[] = [];
  const draw = ({ account }: { account: string }) => {
    const state = useAsync(load, [account]);
    // Noted on every drawing, so even one drawing of "of a" under key "b" would leave an entry of
    // its own.
    drawn.push(`${account}: ${state.status === "ready" ? state.data : state.status}`);
    return state;
  };
  const { rerender } = await renderHook(draw, { initialProps: { account: "a" } });
  await answer(0, "of a");
  await rerender({ account: "b" });
  await rerender({ account: "c" });
  await answer(1, "of b");
  await answer(2, "of c");
  expect([...new Set(drawn)]).toEqual(["a: loading", "a: of a", "b: loading", "c: loading", "c: of c"]);
});

test("what staff can't go on without is asked for again, unseen, until there is an answer, which wakes whoever else waits", async () => {
  jest.useFakeTimers();
  const pass = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));
  const outOfOrder = { ok: false };
  // These loads resolve, so a read without an answer is here a ready one with `ok: false`, which
  // only the third argument of `useAnswer` tells from a real answer.
  const loads = [0, 1].map(() => jest.fn().mockResolvedValue(outOfOrder));
  const seen = new Set<string>();
  const { result } = await renderHook(() => {
    const answers = loads.map((load) => useAnswer<{ ok: boolean }>(load, [], ({ ok }) => !ok));
    for (const { status } of answers) seen.add(status);
    return answers;
  });
  await pass(120_000);
  // The count includes the two first reads, which leaves at most nine repeats in two minutes for
  // both hooks together.
  expect(loads[0]!.mock.calls.length + loads[1]!.mock.calls.length).toBeLessThan(12);
  for (const load of loads) load.mockResolvedValue({ ok: true });
  await pass(30_000);
  expect(result.current).toMatchObject([{ data: { ok: true } }, { data: { ok: true } }]);
  expect([...seen]).toEqual(["loading", "ready"]);
  const sent = loads.map((load) => load.mock.calls.length);
  await pass(120_000);
  expect(loads.map((load) => load.mock.calls.length)).toEqual(sent);
  jest.useRealTimers();
});

test.each([
  { rule: "an answer stays when one more read gets none", first: "live", next: "failed", shown: "live" },
  { rule: "a failure makes way for what works without an answer", first: "failed", next: "copy", shown: "copy" },
  { rule: "an answer stays also where something works without one", first: "live", next: "copy", shown: "live" },
])("$rule", async ({ first, next, shown }) => {
  const { load, answer } = heldLoads();
  // Only "live" counts as an answer. Once it is held, "failed" or "copy" changes nothing; while
  // "failed" is held, "copy" replaces it, as neither is an answer.
  const { result } = await renderHook(() => useAnswer(load, [], (data) => data !== "live"));
  await answer(0, "failed");
  // The server answers somebody else twice, the second time before this read has ended.
  await act(async () => tellAnswered());
  await act(async () => tellAnswered());
  await answer(1, first);
  // Index 2 exists only if the second `tellAnswered` led to a third load, although it came while
  // the second was still under way.
  await answer(2, next);
  expect(result.current).toMatchObject({ status: "ready", data: shown });
});
