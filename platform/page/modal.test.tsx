import { act, render, screen } from "@testing-library/react-native";
import { type GestureResponderEvent, Text } from "react-native";
import { Modal, noteDialogClosed, noteNewScreen, secondTapGuard } from "./modal";

const guard = secondTapGuard as { onStartShouldSetResponderCapture: (event: GestureResponderEvent) => boolean };
/** A view that captures a touch leaves none to what is in it. */
const isKept = (pageY: number) => guard.onStartShouldSetResponderCapture({ nativeEvent: { pageX: 200, pageY } } as GestureResponderEvent);

const layer = (visible: boolean) => (
  <Modal transparent animationType="none" aria-label="Grants" visible={visible} onRequestClose={() => {}}>
    {null}
  </Modal>
);

test("the second half of a double tap presses nothing in the layer that came, below the one that went, nor on a new screen, nor below a dialog of the system", async () => {
  jest.useFakeTimers();
  const { rerender, unmount } = await render(layer(false));
  const changes = [() => rerender(layer(true)), () => rerender(layer(false)), () => rerender(layer(true)), () => unmount(), noteNewScreen];
  for (const change of changes) {
    expect(isKept(600)).toBe(false);
    await change();
    expect([isKept(610), isKept(300), isKept(600)]).toEqual([true, false, false]);
    jest.advanceTimersByTime(400);
    expect(isKept(600)).toBe(false);
  }
  noteDialogClosed();
  expect([isKept(600), isKept(100)]).toEqual([true, true]);
  jest.advanceTimersByTime(400);
  expect(isKept(100)).toBe(false);
  jest.useRealTimers();
});

test("a layer over another one comes with its movement and leaves at once, so that iPhones take away both", async () => {
  const slides = { transparent: true, animationType: "slide", onRequestClose: () => {} } as const;
  const layers = (isUpperOpen: boolean) => (
    <Modal {...slides} visible aria-label="Session">
      <Text>Session</Text>
      <Modal {...slides} visible={isUpperOpen} aria-label="Handover">
        <Text>Handover</Text>
      </Modal>
    </Modal>
  );
  const { rerender } = await render(layers(true));
  const layerOf = (text: string) => screen.getByText(text).parent!.props;
  const upper = layerOf("Handover");
  expect(upper.animationType).toBe("slide");
  await act(async () => {
    layerOf("Session").onShow();
    upper.onShow();
  });
  expect([layerOf("Session").animationType, layerOf("Handover").animationType]).toEqual(["slide", "none"]);
  await rerender(layers(false));
  await act(async () => upper.onDismiss());
  await rerender(layers(true));
  expect(layerOf("Handover").animationType).toBe("slide");
});

test("on iPhones a layer that comes while another is there, or still leaving, shows once that has left", async () => {
  jest.useFakeTimers();
  const layers = (open: string) => (
    <>
      {["About passes", "Pass token"].map((name) => (
        <Modal key={name} transparent animationType="slide" aria-label={name} visible={open.includes(name)} onRequestClose={() => {}}>
          <Text>{name}</Text>
        </Modal>
      ))}
    </>
  );
  const { rerender } = await render(layers("About passes"));
  const shown = () => ["About passes", "Pass token"].filter((name) => screen.queryByText(name));
  await rerender(layers("About passes, Pass token"));
  expect(shown()).toEqual(["About passes"]);
  await rerender(layers("Pass token"));
  expect(shown()).toEqual([]);
  await act(async () => jest.advanceTimersByTime(700));
  expect(shown()).toEqual(["Pass token"]);
  // One in place of another, in the same moment.
  await rerender(layers("About passes"));
  expect(shown()).toEqual([]);
  await act(async () => jest.advanceTimersByTime(700));
  expect(shown()).toEqual(["About passes"]);
  jest.useRealTimers();
});
