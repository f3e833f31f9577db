import { Children, Fragment, type ReactNode, use, useCallback, useRef, useState } from "react";
import { ScrollView, type ScrollViewInstance, StyleSheet, View } from "react-native";
import { SafeAreaInsetsContext } from "react-native-safe-area-context";
import { useTyping } from "@/platform/page/use-typing";
import { WayOutContext } from "@/ui/blocks/action-pair";
import { EndScroller } from "@/ui/blocks/end-scroller";
import { BarPlaceContext, LEAST_COLUMN, useBarPlace } from "@/ui/blocks/pinned-bar";
import { Share, WrapRow } from "@/ui/blocks/wrap-row";
import { useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";

type SheetColumnProps = {
  /** The button that closes the sheet, beside what is pinned. */
  wayOut?: ReactNode;
  /** Said above the buttons, which stay where they are. */
  notice?: ReactNode;
  children: ReactNode;
};

/**
 * What scrolls in a sheet, above a bar that stays in view. Drawn only while the sheet is open, so that each opening starts at the
 * top.
 */
export function SheetColumn({ wayOut, notice, children }: SheetColumnProps) {
  const colors = useThemeColors();
  const homeBar = use(SafeAreaInsetsContext)?.bottom ?? 0;
  // The keyboard covers what the phone's own bar needs.
  const bottomInset = useTyping() ? 0 : homeBar;
  const scroller = useRef<ScrollViewInstance>(null);
  const { place, bar, said, column, viewport } = useBarPlace(useCallback((y) => scroller.current?.scrollTo({ y, animated: false }), []));
  const [other, setOther] = useState<ReactNode>(null);
  const hasBar = Boolean(bar || said || wayOut);
  const [leastHeight, setLeastHeight] = useState(0);
  const parts = Children.toArray(bar?.props.children);
  const mainAction = parts.pop();
  return (
    <View style={[styles.whole, hasBar && styles.withEnd]}>
      <View {...viewport} style={[styles.shrinking, { minHeight: leastHeight }]}>
        <ScrollView
          ref={scroller}
          style={styles.shrinking}
          keyboardShouldPersistTaps="handled"
          onContentSizeChange={(_width, height) => setLeastHeight(Math.min(height, LEAST_COLUMN))}
        >
          <View ref={column} style={[styles.column, { paddingBottom: spacingTokens.lg + (hasBar ? 0 : bottomInset) }]}>
            <BarPlaceContext value={place}>{children}</BarPlaceContext>
          </View>
        </ScrollView>
      </View>
      {hasBar ? (
        <EndScroller style={[styles.end, { borderColor: colors.line }]}>
          <View style={[styles.bar, { paddingBottom: spacingTokens.md + bottomInset }]}>
            {said}
            {notice}
            <Fragment key={bar?.key}>{parts}</Fragment>
            <WrapRow align="flex-end" style={styles.actions}>
              {mainAction ? (
                <Share key={bar?.key} style={styles.main}>
                  <WayOutContext value={wayOut ? setOther : null}>{mainAction}</WayOutContext>
                </Share>
              ) : null}
              {wayOut ? (
                <Share>
                  <WrapRow>
                    <Share>{wayOut}</Share>
                    {other ? <Share>{other}</Share> : null}
                  </WrapRow>
                </Share>
              ) : null}
            </WrapRow>
          </View>
        </EndScroller>
      ) : null}
    </View>
  );
}

/**
 * Once the column has given all it can, phones squeeze the bar only where less room is lacking than the bar takes. So the bar
 * claims this much less than it has: more than its border.
 */
const SLACK = spacingTokens.xs;

const styles = StyleSheet.create({
  whole: { flexGrow: 1, flexShrink: 1 },
  withEnd: { paddingBottom: SLACK },
  // Gives way before the bar does.
  shrinking: { flexGrow: 0, flexShrink: 10_000 },
  column: { width: "100%", maxWidth: 640, alignSelf: "center", paddingHorizontal: spacingTokens.lg, gap: spacingTokens.md },
  // Also in a sheet that is higher than its content.
  end: { marginTop: "auto", marginBottom: -SLACK },
  bar: {
    width: "100%",
    maxWidth: 640,
    alignSelf: "center",
    gap: spacingTokens.sm,
    paddingHorizontal: spacingTokens.lg,
    paddingTop: spacingTokens.md,
  },
  // The main action stands at the right, where the thumb is, and above the way out where they need a line each.
  actions: { flexDirection: "row-reverse" },
  main: { flexGrow: 99, gap: spacingTokens.sm },
});
