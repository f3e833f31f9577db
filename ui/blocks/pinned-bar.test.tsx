/*
 * Checks when a field that is being typed in scrolls back into view as the seen part of a screen
 * gets lower. Plain objects stand in for native views: the hook gets them through its refs, and
 * the test changes their edges between two layout events. What counts is whether `scrollTo` was
 * called by the second one.
 */
import { renderHook } from "@testing-library/react-native";
import type { HostInstance, LayoutChangeEvent } from "react-native";
import { useBarPlace } from "./pinned-bar";

type Part = { isConnected: boolean; top: number; bottom: number };

/** Like a view on the screen; one that has gone measures nothing. */
function viewOf(part: Part): HostInstance {
  // Read at each call, not once, so that a later change to the part shows in the next measurement.
  const measured = () => (part.isConnected ? part : { top: 0, bottom: 0 });
  const getBoundingClientRect = () => ({ ...measured(), height: measured().bottom - measured().top });
  return {
    get isConnected() {
      return part.isConnected;
    },
    getBoundingClientRect,
  } as unknown as HostInstance;
}

test.each([
  { rule: "the field that is typed in stays above the keyboard", meanwhile: {}, scrolls: true },
  { rule: "one that has gone moves nothing", meanwhile: { isConnected: false }, scrolls: false },
  { rule: "one that somebody has scrolled out of view, who looks at something else, moves nothing", meanwhile: { top: -250, bottom: -200 }, scrolls: false },
])("$rule", async ({ meanwhile, scrolls }) => {
  const scrollTo = jest.fn();
  const { result } = await renderHook(() => useBarPlace(scrollTo));
  const { place, column, viewport } = result.current;
  const seen: Part = { isConnected: true, top: 100, bottom: 500 };
  column.current = viewOf({ isConnected: true, top: -200, bottom: 1000 });
  viewport.ref.current = viewOf(seen);
  const layOut = (bottom: number) => {
    seen.bottom = bottom;
    viewport.onLayout({ nativeEvent: { layout: { height: bottom - seen.top } } } as LayoutChangeEvent);
  };
  // This first layout leaves a height of 400 behind, against which the next one judges whether the
  // field was in view before.
  layOut(500);
  const field: Part = { isConnected: true, top: 350, bottom: 400 };
  place.keepInView(viewOf(field));
  expect(scrollTo).not.toHaveBeenCalled();

  Object.assign(field, meanwhile);
  // The seen part now ends at 300 and the field at 400. Its top, 350, lies above the former end,
  // 100 + 400, so it is revealed. A field that has gone or was scrolled off ends above 100 and is
  // left alone.
  layOut(300);
  expect(scrollTo).toHaveBeenCalledTimes(scrolls ? 1 : 0);
});
