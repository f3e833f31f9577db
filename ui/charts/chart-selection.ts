import { type ComponentRef, useRef, useState } from "react";
import type { GestureResponderEvent, LayoutChangeEvent, View } from "react-native";
import { nearestIndex } from "./chart-geometry";

/** The measured width of a drawing and the value that a tap chose in it: the last one until then. */
export function useChartSelection(count: number) {
  const { width, tapped, drawingProps } = useTappedPlace(count, (_before, place) => place);
  return { width, selected: count > 0 ? (tapped ?? count - 1) : null, drawingProps };
}

/** The measured width of a drawing and the place that was tapped in it; `choose` may let it go again. */
export function useTappedPlace(count: number, choose: (before: number | null, place: number) => number | null) {
  const drawing = useRef<ComponentRef<typeof View>>(null);
  const [width, setWidth] = useState(0);
  const [tapped, setTapped] = useState<number | null>(null);

  const onLayout = (event: LayoutChangeEvent) => {
    const measured = Math.round(event.nativeEvent.layout.width);
    if (measured === width) return;
    setWidth(measured);
    setTapped(null);
  };
  const onPress = ({ nativeEvent }: GestureResponderEvent) => {
    const select = (x: number) => setTapped((before) => choose(before, nearestIndex(x, count, width)));
    // A browser's event knows its place on the page only.
    if (typeof nativeEvent.locationX === "number") select(nativeEvent.locationX);
    else drawing.current?.measure((_x, _y, _width, _height, left) => select((nativeEvent.pageX ?? left) - left));
  };

  // A tap beyond a list that has become shorter counts as none.
  return { width, tapped: tapped !== null && tapped < count ? tapped : null, drawingProps: { ref: drawing, onLayout, onPress } };
}
