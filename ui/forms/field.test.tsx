/*
 * Renders Field, alone or within a form screen, and calls the handlers in the props of its input
 * directly. The tests cover three things: that a text typed in the same moment as a submit is the
 * one recorded, when a search's text is selected on focus, and which characters reach
 * onChangeText. The record mock is shared by the module, so the test that counts its calls clears
 * it first.
 */
import { act, render, screen } from "@testing-library/react-native";
import { type ComponentProps, useState } from "react";
import { Screen } from "@/features/frame/screen";
import { ActionButton } from "@/ui/blocks/action-button";
import { PinnedBar } from "@/ui/blocks/pinned-bar";
import { Field } from "./field";

const record = jest.fn();

function AmountForm() {
  const [amount, setAmount] = useState("15");
  // Closes over the amount of its own render: called before the next one, it would record 15
  // although 1500 has been typed.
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
  // One act holds all three calls, so no render comes between the typed text and the two submits.
  await act(async () => {
    input().onChangeText("1500");
    submit();
    submit();
  });
  // The whole list of calls is compared, so a second record fails as well as a wrong amount.
  expect(record.mock.calls).toEqual([["1500"]]);
});

test("a search's text is selected when its box is entered, and not again when the box changes its size amid the typing", async () => {
  // Field selects on focus only with the return key "search"; with another one all three readings
  // would be false.
  await render(<Field label="Amount" value="Isha" onChangeText={record} returnKeyType="search" />);
  const before = input().selectTextOnFocus;
  await act(async () => input().onFocus({}));
  const amidTyping = input().selectTextOnFocus;
  await act(async () => input().onBlur({}));
  expect([before, amidTyping, input().selectTextOnFocus]).toEqual([true, false, true]);
});

// What a row holds besides rule, typed and taken goes to Field as props. In the Urdu row the
// digits must become 0 to 9 before the hyphens are set, because withDateSeparators counts those
// alone.
test.each<{ rule: string; typed: string; taken: string } & Partial<ComponentProps<typeof Field>>>([
  { rule: "the apostrophe of iPhones becomes the one that others type", typed: "D’Souza", taken: "D'Souza" },
  { rule: "but not in running text", multiline: true, typed: "D’Souza", taken: "D’Souza" },
  {
    rule: "a number copied from a contact loses its marks and keeps its plain signs",
    keyboardType: "phone-pad",
    typed: "\u202a+91\u00a098200\u2011\u206612345\u2069\u202c",
    taken: "+91 98200-12345",
  },
  { rule: "a name keeps its joiners", typed: "\u200eक्\u200dष श्\u200cर", taken: "क्\u200dष श्\u200cर" },
  { rule: "and the digits with which it is written", typed: "३ महिने", taken: "३ महिने" },
  { rule: "a number pad gives 0 to 9 in Marathi", keyboardType: "number-pad", typed: "०१२३४५६७८९", taken: "0123456789" },
  { rule: "the pad for phone numbers in Bengali", keyboardType: "phone-pad", typed: "+৯১ ৯৮২০০ ১২৩৪৫", taken: "+91 98200 12345" },
  { rule: "the pad for amounts in Arabic, with its decimal sign", keyboardType: "decimal-pad", typed: "١٥٠٠٫٥٠", taken: "1500.50" },
  { rule: "a date in Urdu gets its hyphens", dateForm: "YYYY-MM-DD", typed: "۲۰۲۶۱۱۱۹", taken: "2026-11-19" },
  { rule: "a member is found by number on the keyboard of letters", plainDigits: true, typed: "१०२४", taken: "1024" },
])("$rule", async ({ typed, taken, rule: _, ...props }) => {
  const onChangeText = jest.fn();
  await render(<Field {...(props as ComponentProps<typeof Field>)} label="Field" value="" onChangeText={onChangeText} />);
  await act(async () => screen.getByLabelText("Field").props.onChangeText(typed));
  expect(onChangeText.mock.calls).toEqual([[taken]]);
});
