import { type ComponentProps, useRef } from "react";
import { ScrollView } from "react-native";

/** In points. Lists draw more than twice as far beyond their view the way that it moves, and this far on the other side. */
const STEP = 150;
/** So many places a list must hear of after a turn until it draws farther on the new side. */
const TURN = 3;

/**
 * Tells a long list of its scrolling in steps: it would else draw itself anew for each single row that comes into view.
 * A list that keeps its place hears of all, since it sets itself right from the last place that it knows.
 */
export function ListScrollView({ onScroll, ...view }: ComponentProps<typeof ScrollView>) {
  const seen = useRef(0);
  const told = useRef({ y: 0, way: 0, times: 0 });
  const hearsAll = view.maintainVisibleContentPosition !== undefined;
  return (
    <ScrollView
      {...view}
      scrollEventThrottle={1}
      onScroll={(event) => {
        const { y } = event.nativeEvent.contentOffset;
        const way = Math.sign(y - told.current.y);
        const times = way === told.current.way ? told.current.times : 0;
        // The place where the view comes to rest is told twice.
        const isAtRest = y === seen.current;
        seen.current = y;
        if (!hearsAll && !isAtRest && times >= TURN && Math.abs(y - told.current.y) < STEP) return;
        told.current = { y, way, times: times + 1 };
        onScroll?.(event);
      }}
    />
  );
}
