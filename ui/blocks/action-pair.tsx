import type { ReactNode } from "react";
import { StyleSheet } from "react-native";
import { Share, WrapRow } from "./wrap-row";

type ActionPairProps = {
  /** Where the thumb is, and as wide as there is room. */
  main: ReactNode;
  /** The way back. */
  other: ReactNode;
};

/** A main action with the way back at its left, or below it where they do not fit on one line. */
export function ActionPair({ main, other }: ActionPairProps) {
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
