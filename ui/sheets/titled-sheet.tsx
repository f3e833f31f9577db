import { type ReactNode, useState } from "react";
import { StyleSheet } from "react-native";
import { ThemedText } from "@/ui/text/themed-text";
import { spacingTokens } from "@/ui/theme/tokens";
import { Sheet } from "./sheet";
import { SheetColumn } from "./sheet-column";

type TitledSheetProps = {
  title: string;
  visible: boolean;
  /** Not called while `busy`. The sheet never hides itself: the screen sets `visible`. */
  onClose: () => void;
  busy?: boolean;
  /** See `SheetColumn`. */
  wayOut?: ReactNode;
  /** The part of the height above the keyboard that it may take. */
  tallest?: `${number}%`;
  /** Labels the dimmed screen, which then closes the sheet. */
  closeBeside?: string;
  /** A `PinnedBar` among them stays in view. What they hold is gone once the sheet has closed. */
  children: ReactNode;
};

/** A sheet from below whose heading stays in view while the rest scrolls. */
export function TitledSheet({ title, tallest = "88%", wayOut, children, ...sheet }: TitledSheetProps) {
  // Built when it is first opened: a list holds many of them.
  const [isBuilt, setIsBuilt] = useState(sheet.visible);
  if (sheet.visible && !isBuilt) setIsBuilt(true);
  if (!isBuilt) return null;
  return (
    <Sheet {...sheet} title={title} tallest={tallest}>
      <ThemedText kind="heading" role="heading" aria-level={2} style={styles.title}>
        {title}
      </ThemedText>
      <SheetColumn wayOut={wayOut}>{children}</SheetColumn>
    </Sheet>
  );
}

const styles = StyleSheet.create({ title: { padding: spacingTokens.lg, paddingBottom: spacingTokens.sm } });
