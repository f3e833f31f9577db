/*
 * Checks how many lines `MissingSave` leaves, and at which end, for several sections on a screen
 * with a sheet inside it. The sections vary from one drawing to the next; the sheet's own always
 * lacks a save.
 */
import { render, screen } from "@testing-library/react-native";
import { Place } from "@/testing/bar-place";
import { MissingSave } from "./missing-save";

const draw = (...missing: boolean[]) => (
  <Place name="screen">
    {missing.map((isMissing, section) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: the sections never change places.
      <MissingSave key={section} isMissing={isMissing} />
    ))}
    <Place name="sheet">
      <MissingSave isMissing />
    </Place>
  </Place>
);

test("a screen says at its end, once for all sections, that they may lack a save, and a sheet for itself", async () => {
  const { rerender } = await render(draw(false, true, true));
  // `getAllByText` throws when nothing matches; the sheet's own line keeps that from happening.
  const saying = () => screen.getAllByText(/^What was saved is recorded/).map((line) => line.parent?.props.testID);
  const both = ["end of the sheet", "end of the screen"];
  expect(saying()).toEqual(both);
  await rerender(draw(true, false, false));
  expect(saying()).toEqual(both);
  await rerender(draw(false, false, false));
  expect(saying()).toEqual(["end of the sheet"]);
});
