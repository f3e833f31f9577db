import type { ComponentProps } from "react";
import { StyleSheet, View, type ViewStyle } from "react-native";
import { useIsLargeText } from "@/ui/text/text-scale";
import { spacingTokens } from "@/ui/theme/tokens";

type WrapRowProps = ComponentProps<typeof View> & { gap?: number; rowGap?: number; align?: ViewStyle["alignItems"] };

/** A row whose parts move to the next line where they do not fit. What grows in it is a `Share`. */
export function WrapRow({ gap = spacingTokens.sm, rowGap = gap, align, style, ...row }: WrapRowProps) {
  return <View {...row} style={[styles.row, { columnGap: gap, rowGap, alignItems: align }, style]} />;
}

type ShareProps = ComponentProps<typeof View> & {
  /** Down to this width its texts wrap beside the other parts. In large text, and without it, they stand there only in whole lines. */
  least?: number | `${number}%`;
};

/** The part of a `WrapRow` that takes the room which the others leave, or one of several that share it. */
export function Share({ least, style, ...part }: ShareProps) {
  const isLargeText = useIsLargeText();
  return <View {...part} style={[styles.share, isLargeText ? { minWidth: least } : { flexBasis: least }, style]} />;
}

const styles = StyleSheet.create({
  row: { flexDirection: "row", flexWrap: "wrap" },
  // Phones count a part that could shrink as well as 0 wide when they decide whether it fits, and then squeeze it.
  share: { flexGrow: 1, maxWidth: "100%" },
});
