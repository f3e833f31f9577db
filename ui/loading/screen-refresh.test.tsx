/*
 * Checks that one pull runs the reloads of the sections shown at that moment, and that a failing
 * one holds up no other. Small sections register in a real provider, and the calls they note show
 * which reload ran and in what order.
 */
import { act, renderHook } from "@testing-library/react-native";
import type { ReactNode } from "react";
import { runRefreshTasks } from "./refresh-tasks";
import { ScreenRefreshProvider, useScreenRefreshSlot, useScreenRefreshState } from "./screen-refresh";

test("a failing task stops no other, and all are waited for", async () => {
  const finished: string[] = [];
  const outcome = await runRefreshTasks([
    () => {
      // Thrown before there is a promise. The runner calls each task inside an async function,
      // which makes a rejection of it, so it is counted like the later one.
      throw new Error("at once");
    },
    async () => {
      await Promise.resolve();
      throw new Error("later");
    },
    async () => {
      await new Promise((resolve) => setTimeout(resolve, 5));
      finished.push("slowest");
    },
  ]);
  expect([outcome, finished]).toEqual([{ ok: false, failures: 2 }, ["slowest"]]);
});

test("one pull reloads every section that is shown, by its newest reload", async () => {
  const calls: string[] = [];
  let shown: readonly string[] = ["a", "b"];
  const { result, rerender } = await renderHook(() => useScreenRefreshState(), {
    wrapper: ({ children }: { children: ReactNode }) => (
      <ScreenRefreshProvider>
        {shown.map((name) => (
          <Section key={name.slice(0, 1)} reload={() => calls.push(name)} />
        ))}
        {children}
      </ScreenRefreshProvider>
    ),
  });
  expect(result.current.active).toBe(true);
  await act(() => result.current.onRefresh());
  // The key is the first letter: "a, newer" remains the section "a" with another reload and keeps
  // its place, while "b" goes and "c" is added at the end.
  shown = ["a, newer", "c"];
  await rerender({});
  await act(() => result.current.onRefresh());
  expect(calls).toEqual(["a", "b", "a, newer", "c"]);

  shown = [];
  await rerender({});
  expect(result.current.active).toBe(false);
});

test("without a provider there is nothing to pull", async () => {
  const { result } = await renderHook(() => useScreenRefreshState());
  await act(() => result.current.onRefresh());
  expect(result.current).toMatchObject({ active: false, refreshing: false });
});

function Section({ reload }: { reload: () => unknown }) {
  useScreenRefreshSlot({ reload });
  return null;
}
