import { type ReactNode, use } from "react";
import { StyleSheet, View } from "react-native";
import { SafeAreaInsetsContext } from "react-native-safe-area-context";
import { Sheet } from "./sheet";

type BottomSheetProps = {
  visible: boolean;
  /** Names the sheet for screen readers. */
  title: string;
  /** The part of the height above the keyboard that it may take. */
  largestShare: number;
  /** Also for a tap beside the sheet. */
  onClose: () => void;
  children: ReactNode;
};

/** A sheet from below over the dimmed screen. */
export function BottomSheet({ visible, title, largestShare, onClose, children }: BottomSheetProps) {
  const bottomInset = use(SafeAreaInsetsContext)?.bottom ?? 0;
  return (
    <Sheet visible={visible} title={title} tallest={`${largestShare * 100}%`} closeBeside="Close" onClose={onClose}>
      <View style={[styles.body, { paddingBottom: Math.max(24, bottomInset + 8) }]}>{children}</View>
    </Sheet>
  );
}

const styles = StyleSheet.create({
  body: { flexShrink: 1, paddingTop: 16, paddingHorizontal: 16, gap: 12 },
});
