/*
 * Drives `useHomeBarRoom` with keyboard events sent by hand, under fixed insets and with or
 * without a tab bar.
 */
import { act, renderHook } from "@testing-library/react-native";
import type { ReactNode } from "react";
import { DeviceEventEmitter, Dimensions } from "react-native";
import { SafeAreaInsetsContext } from "react-native-safe-area-context";
import { AboveTabs, useHomeBarRoom } from "./safe-place";

const below = Dimensions.get("screen").height;
/**
 * `screenY` is the keyboard's upper edge, measured from the top of the screen: `below - 300` is a
 * keyboard of 300 standing at the bottom, `below` one that lies wholly out of view.
 */
const comes = (screenY: number, height = 300) => act(async () => DeviceEventEmitter.emit("keyboardWillShow", { endCoordinates: { screenY, height } }));
const goes = () => act(async () => DeviceEventEmitter.emit("keyboardWillHide", {}));

const HOME_BAR = 34;

const onScreen =
  (hasTabs: boolean) =>
  ({ children }: { children: ReactNode }) => (
    <SafeAreaInsetsContext value={{ top: 47, bottom: HOME_BAR, left: 0, right: 0 }}>
      <AboveTabs value={hasTabs}>{children}</AboveTabs>
    </SafeAreaInsetsContext>
  );

test("the end of a screen makes room for the home bar only where neither the keyboard nor the tab bar stands over it", async () => {
  const { result } = await renderHook(useHomeBarRoom, { wrapper: onScreen(false) });
  expect(result.current).toBe(HOME_BAR);
  await comes(below - 300);
  expect(result.current).toBe(0);
  await goes();
  expect(result.current).toBe(HOME_BAR);
  // With a scanner connected the keyboard stays away, and one that floats covers no bar.
  await comes(below);
  expect(result.current).toBe(HOME_BAR);
  // The upper edge is above the screen's end here, yet the height is negative, so the position
  // alone does not tell that the bar is covered.
  await comes(below - 48, -48);
  expect(result.current).toBe(HOME_BAR);
  // With the tab bar the room is 0 even without a keyboard, since the tab bar keeps clear of the
  // home bar itself.
  expect((await renderHook(useHomeBarRoom, { wrapper: onScreen(true) })).result.current).toBe(0);
});
