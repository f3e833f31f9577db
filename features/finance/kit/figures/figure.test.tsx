/*
 * Follows one figure through simulated text layouts: its tile widens from 47% to the full row once
 * the amount breaks.
 */
import { fireEvent, render, screen } from "@testing-library/react-native";
import { StyleSheet } from "react-native";
import { Figure } from "./figure";

const AMOUNT = "₹12,34,567.00";

test("a figure takes the whole row on phones once its amount would stand on two lines", async () => {
  const { rerender } = await render(<Figure label="Outstanding" value={AMOUNT} />);
  const width = () => StyleSheet.flatten(screen.getByRole("group").props.style).flexBasis;
  const isDrawnIn = (...lines: string[]) => fireEvent(screen.getByText(AMOUNT), "textLayout", { nativeEvent: { lines: lines.map((text) => ({ text })) } });
  await isDrawnIn(AMOUNT);
  expect(width()).toBe("47%");
  await isDrawnIn("₹12,34,567.0", "0");
  expect(width()).toBe("100%");
  // Fitting on one line again must not narrow the tile, or the amount would break again; only a
  // new value resets the width.
  await isDrawnIn(AMOUNT);
  expect(width()).toBe("100%");
  await rerender(<Figure label="Outstanding" value="₹0.00" />);
  expect(width()).toBe("47%");
});
