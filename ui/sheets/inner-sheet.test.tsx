/*
 * Drives `useInnerSheet` through its own callbacks with no sheet drawn, so the test itself decides
 * when the inner sheet has left the screen.
 */
import { act, renderHook } from "@testing-library/react-native";
import { useInnerSheet } from "./inner-sheet";

test("the sheet below ends once the one over it has left the screen, or at once when none is there", async () => {
  const endBelow = jest.fn();
  const { result } = await renderHook(useInnerSheet);
  const does = (step: "open" | "onClosed") => act(async () => result.current[step]());
  const save = () => act(async () => result.current.closeThen(endBelow));
  await save();
  expect(endBelow).toHaveBeenCalledTimes(1);

  await does("open");
  // Hidden but not yet gone: the callback waits, and the one call is still that of the first save.
  await save();
  expect([result.current.visible, endBelow.mock.calls.length]).toEqual([false, 1]);
  await does("onClosed");
  // A second round without a save: the callback was dropped after it ran, so the count stays at 2.
  await does("open");
  await does("onClosed");
  expect(endBelow).toHaveBeenCalledTimes(2);
});
