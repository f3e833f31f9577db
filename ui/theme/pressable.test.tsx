/*
 * Presses a button, swaps it for another in the same place and looks at which presses came
 * through, so that a double tap on "Review" does not also press "Send". The events carry made-up
 * places and times, which decide for touches; for a mouse the click count does.
 */
import { fireEvent, render, screen } from "@testing-library/react-native";
import { Text } from "react-native";
import { noteDialogClosed } from "@/platform/page/double-tap";
import { Pressable } from "./pressable";

type Tap = { pageX?: number; pageY?: number; timestamp?: number; timeStamp?: number; pointerType?: string; detail?: number };

let start = 0;
beforeEach(() => {
  // Keeps the taps of one test too far in time from those of the one before to pass for a double
  // tap.
  start += 10_000;
});

/** What comes of a tap on "Review" and one on "Send", which takes its place. */
async function pressBoth(first: Tap, second: Tap, repeats = false): Promise<string[]> {
  const pressed: string[] = [];
  const step = (name: string) => (
    <Pressable role="button" repeats={repeats} onPress={() => pressed.push(name)}>
      <Text>{name}</Text>
    </Pressable>
  );
  const tap = (name: string, { pageX = 180, pageY = 600, ...nativeEvent }: Tap) =>
    fireEvent.press(screen.getByText(name), { nativeEvent: { pageX, pageY, ...nativeEvent } });
  const { rerender } = await render(step("Review"));
  await tap("Review", first);
  await rerender(step("Send"));
  await tap("Send", second);
  return pressed;
}

// A tap after 390 ms is dropped and one after 410 ms counts, so the limit lies between.
test.each([
  { rule: "a second tap at once and near by is the half of a double tap", second: { timestamp: 390, pageX: 200 }, counts: false },
  { rule: "a later one counts", second: { timestamp: 410 }, counts: true },
  { rule: "one elsewhere counts", second: { timestamp: 100, pageY: 300 }, counts: true },
  { rule: "a key or a screen reader, which presses at no place, always counts", second: { timestamp: 100, pageX: 0, pageY: 0 }, counts: true },
  { rule: "what is tapped many times in a row takes each tap", second: { timestamp: 100 }, repeats: true, counts: true },
])("$rule", async ({ second, repeats, counts }) => {
  const pressed = await pressBoth({ timestamp: start }, { ...second, timestamp: start + second.timestamp }, repeats);
  expect(pressed).toEqual(counts ? ["Review", "Send"] : ["Review"]);
});

test("a browser's own count decides for a mouse", async () => {
  const click = (detail: number, later = 0) => ({ pointerType: "mouse", detail, timeStamp: start + later });
  // A count of 2 is dropped even after 450 ms, when a touch would count, while two clicks with a
  // count of 1 pass though only 100 ms apart.
  expect(await pressBoth(click(1), click(2, 450))).toEqual(["Review"]);
  expect(await pressBoth(click(1, 900), click(1, 1000))).toEqual(["Review", "Send"]);
});

test("no tap counts right after a dialog of the system, wherever it was closed, but later ones do, whatever became of the phone's clock", async () => {
  jest.useFakeTimers();
  noteDialogClosed();
  expect(await pressBoth({ timestamp: start }, { timestamp: start + 5000, pageY: 100 })).toEqual([]);
  // With the date set back by an hour, a pause measured by it would last far too long; 500 ms of
  // timers must end it.
  jest.setSystemTime(Date.now() - 3_600_000);
  jest.advanceTimersByTime(500);
  expect(await pressBoth({ timestamp: start + 6000 }, { timestamp: start + 7000 })).toEqual(["Review", "Send"]);
  jest.useRealTimers();
});
