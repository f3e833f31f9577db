/*
 * Builds the end of a screen: a bar pinned below the scrolling column, and the padding that the
 * column needs there. The bar notes its height under its own id in the banner's shared store,
 * which places the banner above it.
 */
import { type ReactNode, use, useEffect, useId } from "react";
import { StyleSheet, View } from "react-native";
import { EndScroller } from "@/ui/blocks/end-scroller";
import type { useBarPlace } from "@/ui/blocks/pinned-bar";
import { useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";
import { notePinnedBar, useBannerRoom } from "./banner-place";
import { AboveTabs, useHomeBarRoom } from "./safe-place";

/** What ends a screen: what is said and pinned below what scrolls, and the room that the column leaves free. */
export function useScreenEnd({ said, bar }: Pick<ReturnType<typeof useBarPlace>, "said" | "bar">): { bottomBar: ReactNode; paddingBottom: number } {
  const homeBarRoom = useHomeBarRoom();
  const room = spacingTokens.lg + useBannerRoom();
  // The room for the home bar is left once: by the column when nothing is pinned, otherwise by
  // `BottomBar`.
  if (!said && !bar) return { bottomBar: null, paddingBottom: room + homeBarRoom };
  const bottomBar = (
    <BottomBar>
      {said}
      {bar}
    </BottomBar>
  );
  return { bottomBar, paddingBottom: room };
}

export function BottomBar({ children }: { children: ReactNode }) {
  const colors = useThemeColors();
  const id = useId();
  const isAboveTabs = use(AboveTabs);
  const paddingBottom = useHomeBarRoom();
  // Without this the height of a bar that is gone would still count for the banner.
  useEffect(() => () => notePinnedBar(id, null), [id]);
  // The home bar's padding is on the outer view, so the noted height leaves it out, as the
  // banner's distance does.
  return (
    <View style={[styles.bar, { backgroundColor: colors.panel, paddingBottom }]}>
      <EndScroller onHeight={(height) => notePinnedBar(id, { height, isAboveTabs })} style={{ borderColor: colors.line }}>
        <View style={styles.column}>{children}</View>
      </EndScroller>
    </View>
  );
}

const styles = StyleSheet.create({
  bar: { flexShrink: 1 },
  column: {
    width: "100%",
    maxWidth: 640,
    alignSelf: "center",
    paddingHorizontal: spacingTokens.lg,
    paddingVertical: spacingTokens.md,
    gap: spacingTokens.sm,
  },
});
