/*
 * Checks how layers behave over and after one another where the system tells of a modal's
 * dismissal. The first test plays the system's part by calling onShow and onDismiss from the
 * rendered props; the second moves fake timers to see who has the turn.
 */
import { act, render, screen } from "@testing-library/react-native";
import { Text } from "react-native";
import { Modal } from "./modal";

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
  // Only the upper layer stands over another, so it alone loses its movement once shown.
  expect([layerOf("Session").animationType, layerOf("Handover").animationType]).toEqual(["slide", "none"]);
  await rerender(layers(false));
  // Without this the layer would still count as there, and would come back without sliding.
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
  // The first is closed but holds its turn for 700 ms, because another waits behind it.
  expect(shown()).toEqual([]);
  await act(async () => jest.advanceTimersByTime(700));
  expect(shown()).toEqual(["Pass token"]);
  // One in place of another, in the same moment.
  await rerender(layers("About passes"));
  // The newcomer enters before the leaving layer's microtask runs, so two entries are counted and
  // the full wait applies here too.
  expect(shown()).toEqual([]);
  await act(async () => jest.advanceTimersByTime(700));
  expect(shown()).toEqual(["About passes"]);
  jest.useRealTimers();
});
