import { type ReactNode, use, useEffect, useId } from "react";
import { StyleSheet, View } from "react-native";
import { EndScroller } from "@/ui/blocks/end-scroller";
import { useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";
import { notePinnedBar } from "./banner-place";
import { AboveTabs } from "./safe-place";

/** Stands at a screen's end, below what scrolls. */
export function BottomBar({ children }: { children: ReactNode }) {
  const colors = useThemeColors();
  const id = useId();
  const isAboveTabs = use(AboveTabs);
  useEffect(() => () => notePinnedBar(id, null), [id]);
  return (
    <EndScroller onHeight={(height) => notePinnedBar(id, { height, isAboveTabs })} style={{ backgroundColor: colors.panel, borderColor: colors.line }}>
      <View style={styles.column}>{children}</View>
    </EndScroller>
  );
}

const styles = StyleSheet.create({
  column: {
    width: "100%",
    maxWidth: 640,
    alignSelf: "center",
    paddingHorizontal: spacingTokens.lg,
    paddingVertical: spacingTokens.md,
  },
});
