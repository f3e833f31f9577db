import { type ComponentRef, useRef, useState } from "react";
import type { GestureResponderEvent, LayoutChangeEvent, View } from "react-native";
import { nearestIndex } from "./chart-geometry";

/** The measured width of a drawing and the value that a tap chose in it: the last one until then. */
export function useChartSelection(count: number) {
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
    const select = (x: number) => setTapped(nearestIndex(x, count, width));
    // A browser's event knows its place on the page only.
    if (typeof nativeEvent.locationX === "number") select(nativeEvent.locationX);
    else drawing.current?.measure((_x, _y, _width, _height, left) => select((nativeEvent.pageX ?? left) - left));
  };

  // A tap beyond a list that has become shorter counts as none.
  const selected = tapped !== null && tapped < count ? tapped : count - 1;
  return { width, selected: count > 0 ? selected : null, drawingProps: { ref: drawing, onLayout, onPress } };
}
