import { type ReactNode, use, useCallback, useRef } from "react";
import { ScrollView, type ScrollViewInstance, StyleSheet, View } from "react-native";
import { SafeAreaInsetsContext } from "react-native-safe-area-context";
import { BarPlaceContext, useBarPlace } from "@/ui/blocks/pinned-bar";
import { Sheet } from "@/ui/sheets/sheet";
import { ThemedText } from "@/ui/text/themed-text";
import { fontFamilies, typographyTokens, useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";

type FinanceSheetProps = { title: string; visible: boolean; onClose: () => void; children: ReactNode };

/**
 * A form or a record over its list. It closes at any time, also while a write is under way: the attempt is held elsewhere and
 * shows again when the form is opened anew. What was typed is gone then.
 */
export function FinanceSheet({ title, visible, onClose, children }: FinanceSheetProps) {
  return (
    <Sheet visible={visible} title={title} tallest="88%" closeBeside={`Close ${title}`} onClose={onClose}>
      <ThemedText role="heading" aria-level={2} style={styles.title}>
        {title}
      </ThemedText>
      <Body>{children}</Body>
    </Sheet>
  );
}

/** Drawn only while the sheet is open, so that each opening starts at the top. */
function Body({ children }: { children: ReactNode }) {
  const colors = useThemeColors();
  const bottomInset = use(SafeAreaInsetsContext)?.bottom ?? 0;
  const scroller = useRef<ScrollViewInstance>(null);
  const { place, bar, column, viewport } = useBarPlace(useCallback((y) => scroller.current?.scrollTo({ y, animated: false }), []));
  return (
    <>
      <View ref={viewport} style={styles.shrinking}>
        <ScrollView ref={scroller} style={styles.shrinking} keyboardShouldPersistTaps="handled">
          <View ref={column} style={[styles.column, { paddingBottom: spacingTokens.lg + (bar ? 0 : bottomInset) }]}>
            <BarPlaceContext value={place}>{children}</BarPlaceContext>
          </View>
        </ScrollView>
      </View>
      {bar ? <View style={[styles.bar, { borderColor: colors.line, paddingBottom: spacingTokens.md + bottomInset }]}>{bar}</View> : null}
    </>
  );
}

const styles = StyleSheet.create({
  title: {
    padding: spacingTokens.lg,
    paddingBottom: spacingTokens.sm,
    fontFamily: fontFamilies.semibold,
    fontSize: typographyTokens.sizes.title,
  },
  shrinking: { flexGrow: 0, flexShrink: 1 },
  column: { paddingHorizontal: spacingTokens.lg, gap: spacingTokens.md },
  bar: { borderTopWidth: 1, gap: spacingTokens.sm, paddingHorizontal: spacingTokens.lg, paddingTop: spacingTokens.md },
});
