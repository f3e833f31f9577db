/*
 * Renders a FormSheet, a Field, a CheckRow and an OptionSheet and checks what they show and which
 * callbacks run. The tests of the sheet and the field render once and then again with changed
 * props, so they follow the change within one mounted component. The other two render a single
 * state and press a row in it.
 */
import { fireEvent, render, screen } from "@testing-library/react-native";
import { CheckRow } from "./check-row";
import { Field } from "./field";
import { FormSheet } from "./form-sheet";
import { OptionSheet } from "./option-sheet";

test("a busy sheet stays open for its button and for the back action", async () => {
  const onClose = jest.fn();
  const sheet = (busy: boolean) => <FormSheet visible title="Edit plan" busy={busy} onClose={onClose} />;
  await render(sheet(true));
  // React Native's Modal reports the back button of Android through onRequestClose, which this
  // event name reaches. More than one element may carry the title as its label, so the first is
  // taken.
  const goBack = () => fireEvent(screen.getAllByLabelText("Edit plan")[0]!, "requestClose");
  await fireEvent.press(screen.getByRole("button", { name: "Close" }));
  await goBack();
  expect(onClose).not.toHaveBeenCalled();
  expect(screen.getByText("Saving — close is disabled until the request is answered.")).toBeTruthy();

  await screen.rerender(sheet(false));
  await fireEvent.press(screen.getByRole("button", { name: "Close" }));
  await goBack();
  // One call for each way out; the two tries while busy added none.
  expect(onClose).toHaveBeenCalledTimes(2);
});

test("an error takes the hint's place, and an empty one gives it back", async () => {
  const field = (error: string) => <Field label="Name" value="" onChangeText={() => {}} hint="As on the card" error={error} />;
  await render(field("Enter a name."));
  expect([screen.queryByText("As on the card"), screen.getByRole("alert").props.children]).toEqual([null, "Enter a name."]);
  await screen.rerender(field(""));
  expect(screen.getByText("As on the card")).toBeTruthy();
});

test("a disabled row takes no press", async () => {
  const onPress = jest.fn();
  await render(<CheckRow label="Accept cards" checked disabled onPress={onPress} />);
  const row = screen.getByRole("checkbox", { name: "Accept cards", checked: true, disabled: true });
  await fireEvent.press(row);
  expect(onPress).not.toHaveBeenCalled();
});

test("the option already chosen can be chosen again", async () => {
  const calls: string[] = [];
  await render(
    <OptionSheet
      visible
      title="Currency"
      options={["INR", "USD"]}
      selected="INR"
      onSelect={(option) => calls.push(option)}
      onClose={() => calls.push("closed")}
    />,
  );
  await fireEvent.press(screen.getByRole("radio", { name: "INR", checked: true }));
  // Both callbacks write to one list, so their order is checked too: the option is handed over
  // before the sheet is closed.
  expect(calls).toEqual(["INR", "closed"]);
});
