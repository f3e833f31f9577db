/*
 * Checks how a form sheet shares out little room: four fields scroll above a pinned bar that holds
 * a long error and the buttons. Five screen sizes at four text scales make 20 cases, and the
 * frames that `layOutScreen` works out are what is measured.
 */
import { render, screen } from "@testing-library/react-native";
import { layOutScreen } from "@/testing/lay-out-screen";
import { ActionButton } from "@/ui/blocks/action-button";
import { LEAST_COLUMN, PinnedBar } from "@/ui/blocks/pinned-bar";
import { StatusLine } from "@/ui/blocks/status-line";
import { Field } from "@/ui/forms/field";
import { FormSheet } from "@/ui/forms/form-sheet";
import { TextScaleProvider } from "@/ui/text/text-scale";

/** What an open keyboard leaves of common phones. */
const ROOMS = [
  { width: 320, height: 315 },
  { width: 360, height: 370 },
  { width: 375, height: 407 },
  { width: 390, height: 509 },
  { width: 412, height: 615 },
];

/**
 * Grows with the text scale below: at 1.5, more than 30 of the bar must be in view above the
 * button.
 */
const MESSAGE_LINE = 20;

test.each(ROOMS.flatMap((room) => [1, 1.3, 1.5, 2].map((fontScale) => ({ ...room, fontScale }))))(
  "a failed save is told above the keyboard, with both buttons and a field: $width wide, texts × $fontScale",
  async ({ fontScale, ...room }) => {
    await render(
      <TextScaleProvider>
        <FormSheet visible title="Edit member" closeLabel="Cancel" onClose={() => {}}>
          {["Name", "Phone", "Email", "Home branch"].map((label) => (
            <Field key={label} label={label} value="" onChangeText={() => {}} />
          ))}
          <PinnedBar>
            <StatusLine tone="danger" message="May have been saved — check before retrying. Retry sends the same request." />
            <ActionButton label="Save changes" onPress={() => {}} />
          </PinnedBar>
        </FormSheet>
      </TextScaleProvider>,
    );
    const frameOf = await layOutScreen({ ...room, fontScale });
    // Told apart by their order in the tree alone: the fields' scroll view comes first, the bar's
    // second.
    const [fields, bar] = screen.container.queryAll(({ type }) => type === "RCTScrollView");
    // `seen` is the bar's window on the screen and `whole` its content, which may be higher: 260
    // of content in a window of 200 is scrolled by 60 at its end.
    const [seen, whole] = [frameOf(bar!), frameOf(bar!.queryAll(() => true)[0]!)];
    expect(frameOf(fields!).height).toBeGreaterThanOrEqual(LEAST_COLUMN);
    // The bar has to end exactly where the room does, neither under the keyboard nor above a gap.
    expect(seen.y + seen.height).toBe(room.height);
    // The bar stands scrolled to its end.
    const buttons = frameOf(screen.getByRole("button", { name: "Save changes" })).y - (whole.height - seen.height);
    expect(buttons - seen.y).toBeGreaterThan(MESSAGE_LINE * fontScale);
  },
);
