import { renderHook } from "@testing-library/react-native";
import type { HostInstance } from "react-native";
import { useBarPlace } from "./pinned-bar";

/** Like a view on the screen; one that has gone measures nothing. */
function view(top: number, bottom: number) {
  const part = {
    isConnected: true,
    getBoundingClientRect: () => (part.isConnected ? { top, bottom, height: bottom - top } : { top: 0, bottom: 0, height: 0 }),
  };
  return part;
}

test("the field that is typed in comes into view, and one that has gone moves nothing once the keyboard closes", async () => {
  const scrollTo = jest.fn();
  const { result } = await renderHook(() => useBarPlace(scrollTo));
  const { place, column, viewport } = result.current;
  column.current = view(-200, 1000) as unknown as HostInstance;
  viewport.ref.current = view(100, 300) as unknown as HostInstance;
  const field = view(350, 400);

  place.keepInView(field as unknown as HostInstance);
  expect(scrollTo).toHaveBeenCalledTimes(1);
  field.isConnected = false;
  viewport.onLayout();
  expect(scrollTo).toHaveBeenCalledTimes(1);
});
