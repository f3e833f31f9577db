import { type ReactNode, useState } from "react";
import { StyleSheet, View } from "react-native";
import { useIsLargeText } from "@/ui/text/text-scale";
import { ThemedText } from "@/ui/text/themed-text";
import { spacingTokens } from "@/ui/theme/tokens";
import { Sheet } from "./sheet";
import { SheetColumn } from "./sheet-column";

type TitledSheetProps = {
  title: string;
  /** Drawn in place of the title alone. */
  heading?: ReactNode;
  visible: boolean;
  /** Not called while `busy`. The sheet never hides itself: the screen sets `visible`. */
  onClose: () => void;
  busy?: boolean;
  /** See `SheetColumn`. */
  wayOut?: ReactNode;
  notice?: ReactNode;
  /** The part of the height above the keyboard that it may take. */
  tallest?: `${number}%`;
  /** Labels the dimmed screen, which then closes the sheet. */
  closeBeside?: string;
  /** A `PinnedBar` among them stays in view. What they hold is gone once the sheet has closed. */
  children: ReactNode;
};

/** A sheet from below whose heading stays in view while the rest scrolls. In large text it would leave too little room for that. */
export function TitledSheet({ title, heading, tallest = "88%", wayOut, notice, children, ...sheet }: TitledSheetProps) {
  // Built when it is first opened: a list holds many of them.
  const [isBuilt, setIsBuilt] = useState(sheet.visible);
  if (sheet.visible && !isBuilt) setIsBuilt(true);
  const isLargeText = useIsLargeText();
  if (!isBuilt) return null;
  const head = heading ?? (
    <ThemedText kind="heading" role="heading" aria-level={2}>
      {title}
    </ThemedText>
  );
  return (
    <Sheet {...sheet} title={title} tallest={tallest}>
      <View style={[styles.top, !isLargeText && styles.heading]}>{isLargeText ? null : head}</View>
      <SheetColumn wayOut={wayOut} notice={notice}>
        {isLargeText ? head : null}
        {children}
      </SheetColumn>
    </Sheet>
  );
}

const styles = StyleSheet.create({
  top: { paddingTop: spacingTokens.lg },
  heading: { paddingHorizontal: spacingTokens.lg, paddingBottom: spacingTokens.sm },
});
