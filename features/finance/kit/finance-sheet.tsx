import type { ReactNode } from "react";
import { StyleSheet } from "react-native";
import { Sheet } from "@/ui/sheets/sheet";
import { SheetColumn } from "@/ui/sheets/sheet-column";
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
    <Sheet visible={visible} title={title} tallest="88%" closeBeside={`Close ${title}`} onClose={onClose}>
      <ThemedText role="heading" aria-level={2} style={styles.title}>
        {title}
      </ThemedText>
      <SheetColumn>{children}</SheetColumn>
    </Sheet>
  );
}

const styles = StyleSheet.create({
  title: {
    padding: spacingTokens.lg,
    paddingBottom: spacingTokens.sm,
    fontFamily: fontFamilies.semibold,
    fontSize: typographyTokens.sizes.title,
  },
});
