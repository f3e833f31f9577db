/*
 * Fires both screen reader events at a drawn sheet, first while it is busy and then when it is
 * not, and counts the calls of `onClose`.
 */
import { fireEvent, render, screen } from "@testing-library/react-native";
import { Text } from "react-native";
import { Sheet } from "./sheet";

test("a screen reader closes a sheet by its gesture and by what lies beside it, unless a save is under way", async () => {
  const close = jest.fn();
  const sheet = (busy: boolean) => (
    <Sheet visible title="Bill" closeBeside="Close Bill" busy={busy} onClose={close}>
      <Text>Rent</Text>
    </Sheet>
  );
  const tryBoth = async () => {
    // Fired at the text, the event climbs to the nearest parent that handles it, here the sheet's
    // own view.
    await fireEvent(screen.getByText("Rent"), "accessibilityEscape");
    await fireEvent(screen.getByLabelText("Close Bill"), "accessibilityTap");
  };
  const { rerender } = await render(sheet(true));
  await tryBoth();
  expect(close).not.toHaveBeenCalled();
  await rerender(sheet(false));
  await tryBoth();
  // One call for each way: `visible` stays set after the first, so the second still finds its
  // target.
  expect(close).toHaveBeenCalledTimes(2);
});
