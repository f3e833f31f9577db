import { act, render, screen } from "@testing-library/react-native";
import { useState } from "react";
import { Screen } from "@/features/frame/screen";
import { ActionButton } from "@/ui/blocks/action-button";
import { PinnedBar } from "@/ui/blocks/pinned-bar";
import { Field } from "./field";

const record = jest.fn();

function AmountForm() {
  const [amount, setAmount] = useState("15");
  const send = () => record(amount);
  return (
    <Screen kind="form" title="Payment">
      <Field label="Amount" value={amount} onChangeText={setAmount} onSubmitEditing={send} />
      <PinnedBar>
        <ActionButton label="Record" onPress={send} />
      </PinnedBar>
    </Screen>
  );
}

const input = () => screen.getByLabelText("Amount").props;

test.each([
  { way: "Enter", submit: () => input().onSubmitEditing() },
  { way: "a tap on the button", submit: () => screen.getByRole("button", { name: "Record" }).props.onClick({ nativeEvent: {} }) },
])("a busy phone that hands over the last key together with $way still records the whole amount, once", async ({ submit }) => {
  record.mockClear();
  await render(<AmountForm />);
  await act(async () => {
    input().onChangeText("1500");
    submit();
    submit();
  });
  expect(record.mock.calls).toEqual([["1500"]]);
});

test("the apostrophe of iPhones becomes the one that others type, but not in running text", async () => {
  const typed = jest.fn();
  await render(
    <>
      <Field label="Name" value="" onChangeText={typed} />
      <Field label="Note" value="" onChangeText={typed} multiline />
    </>,
  );
  await act(async () => {
    for (const label of ["Name", "Note"]) screen.getByLabelText(label).props.onChangeText("D’Souza");
  });
  expect(typed.mock.calls).toEqual([["D'Souza"], ["D’Souza"]]);
});
