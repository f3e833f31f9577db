/*
 * Checks that `useStill` keeps the touched value through a change until the press is handled, and
 * then lets the new one through.
 */
import { act, fireEvent, render, screen } from "@testing-library/react-native";
import { useState } from "react";
import { Pressable, Text } from "react-native";
import { useStill } from "./use-still";

const opened = jest.fn();

function Names() {
  const [name, setName] = useState("Asha");
  const { still, hold, release } = useStill(name);
  return (
    <>
      <Pressable role="button" onPressIn={hold} onPressOut={release} onPress={() => opened(still)}>
        <Text>{still}</Text>
      </Pressable>
      <Text onPress={() => setName("Zubin")}>Sync</Text>
    </>
  );
}

test("a row stays under the finger until its tap has arrived, whatever came meanwhile", async () => {
  // Set before drawing, so the hook's timers stand still and the short wait after `pressOut` can't
  // run out before the press.
  jest.useFakeTimers();
  await render(<Names />);
  await act(async () => fireEvent(screen.getByRole("button"), "pressIn"));
  await act(async () => fireEvent.press(screen.getByText("Sync")));
  await act(async () => fireEvent(screen.getByRole("button"), "pressOut"));
  await act(async () => fireEvent.press(screen.getByRole("button")));
  expect(opened).toHaveBeenCalledWith("Asha");
  // Runs the timer that `release` started, which drops the held "Asha" and shows the current name.
  await act(async () => jest.runAllTimers());
  expect(screen.getByText("Zubin")).toBeTruthy();
});
