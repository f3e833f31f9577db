/*
 * Checks the banner's distance against bars that mount and unmount over a noted tab bar. Heights
 * are given by hand through layout events, and the newest mounted bar decides.
 */
import { fireEvent, render, renderHook, screen } from "@testing-library/react-native";
import { Text } from "react-native";
import { noteTabBarHeight, useBannerDistance } from "./banner-place";
import { BottomBar } from "./bottom-bar";
import { AboveTabs } from "./safe-place";

async function renderBar(label: string, hasTabs: boolean, height: number) {
  const bar = await render(
    <AboveTabs value={hasTabs}>
      <BottomBar>
        <Text>{label}</Text>
      </BottomBar>
    </AboveTabs>,
  );
  let scroller = screen.getByText(label);
  // The layout event must reach the scroll view itself, which stands somewhere above the text.
  while (scroller.type !== "RCTScrollView") scroller = scroller.parent!;
  await fireEvent(scroller, "layout", { nativeEvent: { layout: { height } } });
  return bar;
}

test("the banner covers no button at the end of the screen in front, with or without tabs below it", async () => {
  noteTabBarHeight(56);
  const { result } = await renderHook(useBannerDistance);
  const record = await renderBar("Check out", true, 70);
  expect(result.current).toBeGreaterThanOrEqual(56 + 70);
  const payment = await renderBar("Record payment", false, 110);
  expect(result.current).toBeGreaterThanOrEqual(110);
  // Without tabs the 56 is not added: 110 + 8 gives 118, below 166.
  expect(result.current).toBeLessThan(56 + 110);
  await payment.unmount();
  expect(result.current).toBeGreaterThanOrEqual(56 + 70);
  await record.unmount();
  // With no bar left, the usual 64 holds.
  expect(result.current).toBeLessThan(56 + 70);
});
