import { act, render, screen } from "@testing-library/react-native";
import { DeviceEventEmitter, Dimensions, Text } from "react-native";
import { AboveTabs, SafePlace } from "./safe-place";

const below = Dimensions.get("screen").height;
const comes = (screenY: number, height = 300) => act(async () => DeviceEventEmitter.emit("keyboardWillShow", { endCoordinates: { screenY, height } }));
const goes = () => act(async () => DeviceEventEmitter.emit("keyboardWillHide", {}));

/** Whether room is left for the home bar at the end of the screen. */
const leavesRoom = () => screen.getByText("Members").parent?.props.edges.bottom === "additive";

test("a screen makes room for the home bar only where neither the keyboard nor the tab bar stands over it", async () => {
  const { rerender } = await render(<Place hasTabs={false} />);
  expect(leavesRoom()).toBe(true);
  await comes(below - 300);
  expect(leavesRoom()).toBe(false);
  await goes();
  expect(leavesRoom()).toBe(true);
  // With a scanner connected the keyboard stays away, and one that floats covers no bar.
  await comes(below);
  expect(leavesRoom()).toBe(true);
  await comes(below - 48, -48);
  expect(leavesRoom()).toBe(true);
  await rerender(<Place hasTabs />);
  expect(leavesRoom()).toBe(false);
});

function Place({ hasTabs }: { hasTabs: boolean }) {
  return (
    <AboveTabs value={hasTabs}>
      <SafePlace>
        <Text>Members</Text>
      </SafePlace>
    </AboveTabs>
  );
}
