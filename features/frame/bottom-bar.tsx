import { type ReactNode, use, useEffect, useId, useRef } from "react";
import { ScrollView, type ScrollViewInstance, StyleSheet, View } from "react-native";
import { useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";
import { notePinnedBar } from "./banner-place";
import { AboveTabs } from "./safe-place";

/**
 * Stands at a screen's end, below what scrolls. Where a long message leaves too little room for both, it scrolls too, and its
 * buttons stay in view.
 */
export function BottomBar({ children }: { children: ReactNode }) {
  const colors = useThemeColors();
  const id = useId();
  const isAboveTabs = use(AboveTabs);
  useEffect(() => () => notePinnedBar(id, null), [id]);
  const scroller = useRef<ScrollViewInstance>(null);
  const showButtons = () => scroller.current?.scrollToEnd({ animated: false });
  return (
    <ScrollView
      ref={scroller}
      alwaysBounceVertical={false}
      keyboardShouldPersistTaps="handled"
      onLayout={({ nativeEvent }) => {
        notePinnedBar(id, { height: nativeEvent.layout.height, isAboveTabs });
        showButtons();
      }}
      onContentSizeChange={showButtons}
      style={[styles.bar, { backgroundColor: colors.panel, borderColor: colors.line }]}
    >
      <View style={styles.column}>{children}</View>
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  bar: { flexGrow: 0, flexShrink: 1, borderTopWidth: 1 },
  column: {
    width: "100%",
    maxWidth: 640,
    alignSelf: "center",
    paddingHorizontal: spacingTokens.lg,
    paddingVertical: spacingTokens.md,
  },
});
