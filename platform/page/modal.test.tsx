import { render, screen } from "@testing-library/react-native";
import { Text } from "react-native";
import { Modal } from "./modal";

test("an opened layer keeps the second half of a double tap from its buttons, and no later tap", async () => {
  jest.useFakeTimers();
  await render(
    <Modal visible transparent animationType="none" aria-label="Grants" onRequestClose={() => {}}>
      <Text>Send</Text>
    </Modal>,
  );
  // A view that captures a touch leaves none to what is in it.
  const isKept = () => screen.getByText("Send").parent?.props.onStartShouldSetResponderCapture();
  expect(isKept()).toBe(true);
  jest.advanceTimersByTime(400);
  expect(isKept()).toBe(false);
  jest.useRealTimers();
});
