import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { spacingTokens } from "@/ui/theme/tokens";

type ActionPairProps = {
  /** Where the thumb is, and as wide as there is room. */
  main: ReactNode;
  /** The way back. */
  other: ReactNode;
};

/** A main action with the way back at its left, or below it where they do not fit on one line. */
export function ActionPair({ main, other }: ActionPairProps) {
  return (
    <View style={styles.pair}>
      <View style={styles.main}>{main}</View>
      <View style={styles.other}>{other}</View>
    </View>
  );
}

const styles = StyleSheet.create({
  // Read out in the order of their weight.
  pair: { flexDirection: "row-reverse", flexWrap: "wrap", gap: spacingTokens.sm },
  main: { flexGrow: 99, maxWidth: "100%" },
  other: { flexGrow: 1, maxWidth: "100%" },
});
