import { render } from "@testing-library/react-native";
import type { GestureResponderEvent } from "react-native";
import { Modal, secondTapGuard } from "./modal";

const guard = secondTapGuard as { onStartShouldSetResponderCapture: (event: GestureResponderEvent) => boolean };
/** A view that captures a touch leaves none to what is in it. */
const isKept = (pageY: number) => guard.onStartShouldSetResponderCapture({ nativeEvent: { pageX: 200, pageY } } as GestureResponderEvent);

const layer = (visible: boolean) => (
  <Modal transparent animationType="none" aria-label="Grants" visible={visible} onRequestClose={() => {}}>
    {null}
  </Modal>
);

test("the second half of a double tap presses nothing in the layer that came, nor below the one that went", async () => {
  jest.useFakeTimers();
  const { rerender, unmount } = await render(layer(false));
  const changes = [() => rerender(layer(true)), () => rerender(layer(false)), () => rerender(layer(true)), () => unmount()];
  for (const change of changes) {
    expect(isKept(600)).toBe(false);
    await change();
    expect([isKept(610), isKept(300), isKept(600)]).toEqual([true, false, false]);
    jest.advanceTimersByTime(400);
    expect(isKept(600)).toBe(false);
  }
  jest.useRealTimers();
});
