/*
 * Checks when the parts of an `InOrder` come into view. Each test draws a column of ready texts
 * and loading blocks, draws it again or advances the fake clock, and compares what can be seen.
 */
import { act, render, screen } from "@testing-library/react-native";
import { Text } from "react-native";
import { PATIENCE_MS } from "@/platform/network/silent-connection";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { InOrder } from "./in-order";

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

type Read = "totals" | "days" | "plans";
const READS: readonly Read[] = ["totals", "days", "plans"];

const column = (...ready: Read[]) => (
  <InOrder>{READS.map((what) => (ready.includes(what) ? <Text key={what}>{what}</Text> : <LoadingBlock key={what} what={what} />))}</InOrder>
);
/**
 * Parts that still wait are drawn with `display: "none"`, and the query leaves hidden elements
 * out.
 */
const seen = () => screen.queryAllByText(/./).map(({ children }) => children.join(""));

// The second drawing brings all three parts into view, so in the third plans stays although both
// above it load again.
test("what is ready waits for what still loads above it, and once seen it stays", async () => {
  const { rerender } = await render(column("days"));
  expect(seen()).toEqual(["Loading totals…"]);
  await rerender(column("totals", "days"));
  expect(seen()).toEqual(["totals", "days", "Loading plans…"]);
  await rerender(column("plans"));
  expect(seen()).toEqual(["Loading totals…", "Loading days…", "plans"]);
});

// 1500 is the whole `MOMENT_MS`. Days has waited as long as plans, but is still awaited itself and
// so stays hidden.
test("what is ready waits a moment only; what still loads goes on waiting unseen", async () => {
  await render(column("plans"));
  await act(async () => jest.advanceTimersByTime(1500));
  expect(seen()).toEqual(["Loading totals…", "plans"]);
});

test("what takes longer than usual keeps nothing else back", async () => {
  await render(column("days", "plans"));
  await act(async () => jest.advanceTimersByTime(PATIENCE_MS));
  expect(seen()).toEqual(["Loading totals… This takes longer than usual.", "days", "plans"]);
});
