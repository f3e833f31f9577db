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
  { way: "a tap on the button", submit: () => screen.getByRole("button", { name: "Record" }).props.onClick({}) },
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
