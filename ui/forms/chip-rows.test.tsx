/*
 * Checks the arrows of a chip scroller by feeding it made-up layout, content size and scroll
 * events, then reading the names of the icons it renders.
 */
import { fireEvent, render, screen } from "@testing-library/react-native";
import { Text } from "react-native";
import { ChipScroller } from "./chip-rows";

// A bare element that keeps its name lets the test find icons by type. Jest lifts this call above
// the imports, so React is required inside.
jest.mock("@/ui/theme/icon", () => ({ Icon: ({ name }: { name: string }) => require("react").createElement("Icon", { name }) }));

test("a row says at which end it goes on, also where a chip ends at the very edge", async () => {
  await render(
    <ChipScroller label="Branch">
      <Text>Fort Kochi</Text>
    </ChipScroller>,
  );
  const signs = () => screen.container.queryAll(({ type }) => type === "Icon").map(({ props }) => props.name);
  const row = screen.getByLabelText("Branch");
  const scrollTo = (x: number) => fireEvent(row, "scroll", { nativeEvent: { contentOffset: { x } } });
  await fireEvent(row, "layout", { nativeEvent: { layout: { width: 336 } } });
  await fireEvent(row, "contentSizeChange", 336, 52);
  expect(signs()).toEqual([]);
  await fireEvent(row, "contentSizeChange", 500, 52);
  expect(signs()).toEqual(["chevron-forward"]);
  await scrollTo(100);
  expect(signs()).toEqual(["chevron-back", "chevron-forward"]);
  // 500 of content in a width of 336 scrolls at most 164, so this is the very end and only the way
  // back remains.
  await scrollTo(164);
  expect(signs()).toEqual(["chevron-back"]);
});
