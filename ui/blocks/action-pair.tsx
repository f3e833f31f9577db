import { createContext, type ReactNode, use, useLayoutEffect } from "react";
import { StyleSheet } from "react-native";
import { Share, WrapRow } from "./wrap-row";

type ActionPairProps = {
  /** Where the thumb is, and as wide as there is room. */
  main: ReactNode;
  /** The way back. */
  other: ReactNode;
};

/** A sheet with a button that closes it takes the way back there: of three buttons, the main one has the first line for itself. */
export const WayOutContext = createContext<((other: ReactNode) => void) | null>(null);

/** A main action with the way back at its left, or below it where they do not fit on one line. */
export function ActionPair({ main, other }: ActionPairProps) {
  const hand = use(WayOutContext);
  useLayoutEffect(() => hand?.(other), [hand, other]);
  useLayoutEffect(() => () => hand?.(null), [hand]);
  if (hand) return main;
  return (
    <WrapRow style={styles.pair}>
      <Share style={styles.main}>{main}</Share>
      <Share>{other}</Share>
    </WrapRow>
  );
}

const styles = StyleSheet.create({
  // Read out in the order of their weight.
  pair: { flexDirection: "row-reverse" },
  main: { flexGrow: 99 },
});
