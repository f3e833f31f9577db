import { type ReactNode, use } from "react";
import { KeyboardAvoidingView, Modal, StyleSheet, useWindowDimensions, View } from "react-native";
import { SafeAreaInsetsContext } from "react-native-safe-area-context";
import { useThemeColors } from "@/ui/theme/theme";
import { radiusTokens } from "@/ui/theme/tokens";
import { useModalAnimation } from "./modal-animation";
import { aboveScrim, Scrim } from "./scrim";

type BottomSheetProps = {
  visible: boolean;
  /** Names the sheet for screen readers. */
  title: string;
  /** The part of the screen's height that it may take. */
  largestShare: number;
  /** Also for a tap beside the sheet. */
  onClose: () => void;
  children: ReactNode;
};

/** A sheet from below over the dimmed screen. */
export function BottomSheet({ visible, title, largestShare, onClose, children }: BottomSheetProps) {
  const colors = useThemeColors();
  const animation = useModalAnimation("slide");
  const { height } = useWindowDimensions();
  const bottomInset = use(SafeAreaInsetsContext)?.bottom ?? 0;
  return (
    <Modal transparent visible={visible} animationType={animation} onRequestClose={onClose} aria-label={title}>
      <KeyboardAvoidingView behavior="padding" style={styles.place}>
        <View
          accessibilityViewIsModal
          style={[
            styles.sheet,
            { maxHeight: height * largestShare, paddingBottom: Math.max(24, bottomInset + 8), backgroundColor: colors.panel, borderColor: colors.line },
          ]}
        >
          <View style={[styles.grabber, { backgroundColor: colors.line }]} />
          {children}
        </View>
      </KeyboardAvoidingView>
      {/* Neighbours, not nested: a tap on the sheet must not reach the scrim. */}
      <Scrim label="Close" onPress={onClose} />
    </Modal>
  );
}

const styles = StyleSheet.create({
  place: { ...aboveScrim, marginTop: "auto" },
  sheet: {
    borderWidth: 1,
    borderTopLeftRadius: radiusTokens.lg + 8,
    borderTopRightRadius: radiusTokens.lg + 8,
    paddingTop: 8,
    paddingHorizontal: 16,
    gap: 12,
  },
  grabber: { width: 44, height: 5, borderRadius: 3, alignSelf: "center" },
});
