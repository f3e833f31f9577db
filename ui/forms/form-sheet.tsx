import { type ReactNode, use } from "react";
import { KeyboardAvoidingView, Modal, ScrollView, StyleSheet, View } from "react-native";
import { SafeAreaInsetsContext } from "react-native-safe-area-context";
import { ActionButton } from "@/ui/blocks/action-button";
import { Panel } from "@/ui/blocks/panel";
import { useModalAnimation } from "@/ui/sheets/modal-animation";
import { ThemedText } from "@/ui/text/themed-text";
import { fontFamilies, typographyTokens, useThemeColors } from "@/ui/theme/theme";
import { radiusTokens, SCRIM, spacingTokens } from "@/ui/theme/tokens";

type FormSheetProps = {
  visible: boolean;
  title: string;
  intro?: string;
  /** Not called while `busy`. The sheet never hides itself: the screen sets `visible`. */
  onClose: () => void;
  busy?: boolean;
  children?: ReactNode;
};

/** A bottom sheet for a form. A sheet that opens from it belongs among its children, or iOS does not show it. */
export function FormSheet({ visible, title, intro, onClose, busy = false, children }: FormSheetProps) {
  const colors = useThemeColors();
  const animation = useModalAnimation("slide");
  const bottomInset = use(SafeAreaInsetsContext)?.bottom ?? 0;
  const closeUnlessBusy = () => {
    if (!busy) onClose();
  };
  return (
    <Modal transparent visible={visible} animationType={animation} onRequestClose={closeUnlessBusy} aria-label={title}>
      <View style={styles.overlay}>
        <View accessibilityViewIsModal style={[styles.sheet, { backgroundColor: colors.panel, paddingBottom: bottomInset }]}>
          <KeyboardAvoidingView style={styles.shrinking}>
            <ScrollView style={styles.shrinking} contentContainerStyle={styles.body} keyboardShouldPersistTaps="handled" automaticallyAdjustKeyboardInsets>
              <Panel title={title}>
                {intro ? (
                  <ThemedText tone="muted" style={styles.note}>
                    {intro}
                  </ThemedText>
                ) : null}
                {children}
              </Panel>
              <ActionButton label="Close" variant="quiet" disabled={busy} onPress={closeUnlessBusy} />
              {busy ? (
                <ThemedText tone="muted" style={styles.note}>
                  Saving — close is disabled until the request is answered.
                </ThemedText>
              ) : null}
            </ScrollView>
          </KeyboardAvoidingView>
        </View>
      </View>
    </Modal>
  );
}

const styles = StyleSheet.create({
  overlay: { flex: 1, justifyContent: "flex-end", backgroundColor: SCRIM },
  sheet: {
    maxHeight: "92%",
    width: "100%",
    maxWidth: 640,
    alignSelf: "center",
    borderTopLeftRadius: radiusTokens.lg,
    borderTopRightRadius: radiusTokens.lg,
    overflow: "hidden",
  },
  shrinking: { flexGrow: 0, flexShrink: 1 },
  body: { padding: spacingTokens.lg, gap: spacingTokens.md },
  note: { fontFamily: fontFamilies.regular, fontSize: typographyTokens.sizes.caption, lineHeight: 17 },
});
