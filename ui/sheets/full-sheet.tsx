import { type ReactNode, use } from "react";
import { StyleSheet, View } from "react-native";
import { SafeAreaInsetsContext } from "react-native-safe-area-context";
import { useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";
import { Sheet } from "./sheet";
import { SheetColumn } from "./sheet-column";

type FullSheetProps = {
  /** Names the sheet for screen readers; its content draws the heading. */
  title: string;
  /** The back request. Not called while `busy`. */
  onClose: () => void;
  busy?: boolean;
  children: ReactNode;
};

/** A long form over the whole screen, open for as long as it is drawn. A `PinnedBar` in it stays in view. */
export function FullSheet({ title, onClose, busy, children }: FullSheetProps) {
  const colors = useThemeColors();
  const topInset = use(SafeAreaInsetsContext)?.top ?? 0;
  return (
    <Sheet visible title={title} place="full" busy={busy} onClose={onClose}>
      <View style={[styles.screen, { backgroundColor: colors.background, paddingTop: topInset + spacingTokens.lg }]}>
        <SheetColumn>{children}</SheetColumn>
      </View>
    </Sheet>
  );
}

const styles = StyleSheet.create({ screen: { flex: 1 } });
