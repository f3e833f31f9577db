import type { ReactNode } from "react";
import { ScrollView, StyleSheet } from "react-native";
import { BottomSheet } from "@/ui/sheets/bottom-sheet";
import { ThemedText } from "@/ui/text/themed-text";
import { fontFamilies, typographyTokens } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";

type FinanceSheetProps = { title: string; visible: boolean; onClose: () => void; children: ReactNode };

/**
 * A form or a record over its list. It closes at any time, also while a write is under way: the attempt is held elsewhere and
 * shows again when the form is opened anew. What was typed is gone then.
 */
export function FinanceSheet({ title, visible, onClose, children }: FinanceSheetProps) {
  return (
    <BottomSheet visible={visible} title={title} largestShare={0.88} onClose={onClose}>
      <ThemedText role="heading" style={styles.title}>
        {title}
      </ThemedText>
      <ScrollView style={styles.scroller} contentContainerStyle={styles.body} keyboardShouldPersistTaps="handled">
        {children}
      </ScrollView>
    </BottomSheet>
  );
}

const styles = StyleSheet.create({
  title: { fontFamily: fontFamilies.semibold, fontSize: typographyTokens.sizes.headline },
  scroller: { flexGrow: 0, flexShrink: 1 },
  body: { gap: spacingTokens.md },
});
