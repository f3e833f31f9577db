import type { ReactNode } from "react";
import { View } from "react-native";
import { BarPlaceContext, useBarPlace } from "@/ui/blocks/pinned-bar";

const stay = () => {};

/** A screen or sheet without a size: nothing has to scroll, and what is said and pinned stands at its end. */
export function Place({ name = "screen", children }: { name?: string; children: ReactNode }) {
  const { place, said, bar } = useBarPlace(stay);
  return (
    <>
      <BarPlaceContext value={place}>{children}</BarPlaceContext>
      <View testID={`end of the ${name}`}>
        {said}
        {bar}
      </View>
    </>
  );
}
