/*
 * Tests that `Rows` and `PinnedBar` work from deep inside a list screen, although the screen draws
 * them elsewhere. State lives in the component behind the gate, so the tests show that its changes
 * reach the list and the bar, and that both are emptied when it closes.
 */
import { act, fireEvent, render, screen } from "@testing-library/react-native";
import { useState } from "react";
import { Pressable, Text } from "react-native";
import { PinnedBar } from "@/ui/blocks/pinned-bar";
import { Rows, Screen } from "./screen";

const BILLS = [
  { id: "a", name: "Rent" },
  { id: "b", name: "Water" },
];

/**
 * `BILLS` stays the same array throughout, so `extraData` is what tells the list that a row's text
 * depends on `paid`.
 */
function BillsBehindGate() {
  const [isOpen, setIsOpen] = useState(false);
  const [paid, setPaid] = useState("");
  return (
    <>
      <Pressable role="button" onPress={() => setIsOpen((open) => !open)}>
        <Text>Gate</Text>
      </Pressable>
      {isOpen ? (
        <>
          <Rows
            data={BILLS}
            keyExtractor={({ id }) => id}
            extraData={paid}
            renderItem={({ item }) => <Text onPress={() => setPaid(item.id)}>{`${item.name}${paid === item.id ? " paid" : ""}`}</Text>}
          />
          <PinnedBar>
            <Text>{`Last paid: ${paid || "none"}`}</Text>
          </PinnedBar>
        </>
      ) : null}
    </>
  );
}

test("rows and bar from behind a gate appear, follow their owner's state, and go with it", async () => {
  await render(
    <Screen kind="list" title="Bills">
      <BillsBehindGate />
    </Screen>,
  );
  expect(screen.queryByText("Rent")).toBeNull();
  await act(async () => fireEvent.press(screen.getByText("Gate")));
  await act(async () => fireEvent.press(await screen.findByText("Water")));
  expect(screen.getByText("Water paid")).toBeTruthy();
  expect(screen.getByText("Last paid: b")).toBeTruthy();
  // Closing the gate unmounts `Rows` while the list itself stays mounted; its cleanup has to take
  // the rows out.
  await act(async () => fireEvent.press(screen.getByText("Gate")));
  expect(screen.queryByText("Rent")).toBeNull();
  expect(screen.queryByText("Last paid: b")).toBeNull();
});

test("a bar outside a screen or sheet is a mistake that shows", async () => {
  // The async wrapper turns an error thrown while rendering into a rejection, which `rejects`
  // needs.
  await expect(async () => render(<PinnedBar>{null}</PinnedBar>)).rejects.toThrow("needs a screen or sheet");
});
