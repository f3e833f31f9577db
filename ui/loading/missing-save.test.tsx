import { render, screen } from "@testing-library/react-native";
import { View } from "react-native";
import { BarPlaceContext } from "@/ui/blocks/pinned-bar";
import { MissingSave } from "./missing-save";

const place = () => ({ reveal: () => {}, keepInView: () => {}, pin: () => {} });
const [SCREEN, SHEET] = [place(), place()];

const draw = (...missing: boolean[]) => (
  <BarPlaceContext value={SCREEN}>
    {missing.map((isMissing, section) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: the sections never change places.
      <View key={section} testID={`section ${section}`}>
        <MissingSave isMissing={isMissing} />
      </View>
    ))}
    <BarPlaceContext value={SHEET}>
      <View testID="sheet">
        <MissingSave isMissing />
      </View>
    </BarPlaceContext>
  </BarPlaceContext>
);

test("the topmost section that may lack a save says it for its whole screen, and a sheet for itself", async () => {
  const { rerender } = await render(draw(false, true, true));
  const saying = () => screen.getAllByText(/^What was saved is recorded/).map((line) => line.parent?.parent?.props.testID);
  expect(saying()).toEqual(["section 1", "sheet"]);
  await rerender(draw(true, true, true));
  expect(saying()).toEqual(["section 0", "sheet"]);
  await rerender(draw(false, false, true));
  expect(saying()).toEqual(["section 2", "sheet"]);
});
