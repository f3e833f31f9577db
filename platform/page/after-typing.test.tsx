/*
 * Presses through `useAfterTyping` before, during and after its screen is hidden by an `Activity`,
 * and counts what gets through.
 */
import { act, render, screen } from "@testing-library/react-native";
import { Activity } from "react";
import { Text } from "react-native";
import { useAfterTyping } from "./after-typing";

test("a screen that was covered does nothing when it comes back: not again, and not what was pressed too late", async () => {
  const record = jest.fn();
  const covered = (isCovered: boolean) => (
    <Activity mode={isCovered ? "hidden" : "visible"}>
      <Recorder onPress={record} />
    </Activity>
  );
  const { rerender } = await render(covered(false));
  // Kept from the visible screen, so that it can still be called once that is covered, like a
  // press that comes too late.
  const press = screen.getByText("Record").props.onTap;
  await act(async () => press());
  expect(record).toHaveBeenCalledTimes(1);
  await rerender(covered(true));
  await act(async () => press());
  // Showing an `Activity` again runs its effects anew with the old state; neither press may be
  // carried out by that.
  await rerender(covered(false));
  expect(record).toHaveBeenCalledTimes(1);
});

function Recorder({ onPress }: { onPress: () => void }) {
  const press = useAfterTyping(onPress);
  return <Text {...{ onTap: press }}>Record</Text>;
}
