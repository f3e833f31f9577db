import { act, fireEvent, render, renderHook, screen } from "@testing-library/react-native";
import { useState } from "react";
import type { HostInstance } from "react-native";
import { FormSheet } from "@/ui/forms/form-sheet";
import { ActionButton } from "./action-button";
import { PinnedBar, useBarPlace } from "./pinned-bar";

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

const Step = ({ label, onPress }: { label: string; onPress: () => void }) => (
  <PinnedBar>
    <ActionButton label={label} onPress={onPress} />
  </PinnedBar>
);

function Steps({ onSend }: { onSend: () => void }) {
  const [isReviewed, setIsReviewed] = useState(false);
  return isReviewed ? <Step key="send" label="Send" onPress={onSend} /> : <Step key="review" label="Review" onPress={() => setIsReviewed(true)} />;
}

test("a double tap on one step's button does not press the next one's, which stands in its place", async () => {
  jest.useFakeTimers();
  const send = jest.fn();
  await render(
    <FormSheet visible title="Grants" onClose={() => {}}>
      <Steps onSend={send} />
    </FormSheet>,
  );
  const press = (name: string) => fireEvent.press(screen.getByRole("button", { name }));
  await press("Review");
  await press("Send");
  expect(send).not.toHaveBeenCalled();
  await act(async () => jest.advanceTimersByTimeAsync(400));
  await press("Send");
  expect(send).toHaveBeenCalledTimes(1);
  jest.useRealTimers();
});
