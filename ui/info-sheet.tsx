/*
 * Draws a sheet with a title and paragraphs at the bottom edge, over a scrim that covers the rest.
 * Whether it shows is the caller's state: the scrim, the button and the system's request to close,
 * such as Android's back button, all call `onClose` and nothing more, so the sheet stays until
 * `visible` turns false.
 */
import { use } from "react";
import { Modal, Pressable, ScrollView, StyleSheet, Text, useWindowDimensions, View } from "react-native";
import { SafeAreaInsetsContext } from "react-native-safe-area-context";
import { ringOutside, useFocusRing } from "./focus-ring";
import { Icon } from "./icon";
import { useModalAnimation } from "./modal-animation";
import { fontFamilies, typographyTokens, useThemeColors } from "./theme";
import { radiusTokens, SCRIM, spacingTokens } from "./tokens";

type InfoSheetProps = {
  visible: boolean;
  title: string;
  /**
   * Each text is also its React key, so no two may be equal.
   */
  paragraphs: readonly string[];
  onClose: () => void;
};

export function InfoSheet({ visible, title, paragraphs, onClose }: InfoSheetProps) {
  const colors = useThemeColors();
  const animation = useModalAnimation("slide");
  // The sheet takes at most 70% of this: 560 of a window 800 high. Beyond that the paragraphs
  // shrink and scroll, while the head and the button keep their height. The hook draws the sheet
  // anew when the phone is turned.
  const { height } = useWindowDimensions();
  // Read from the context itself, which gives null where no provider stands around; the inset then
  // counts as 0. An inset of 34 makes the padding 42, and up to 16 it stays at 24.
  const bottomInset = use(SafeAreaInsetsContext)?.bottom ?? 0;
  const { focusProps, focusStyle } = useFocusRing();
  return (
    <Modal transparent visible={visible} animationType={animation} onRequestClose={onClose} aria-label={title}>
      {/* Neighbours, not nested: a tap on the sheet must not reach the scrim. */}
      <Pressable role="button" aria-label="Close" tabIndex={-1} style={[StyleSheet.absoluteFill, styles.scrim]} onPress={onClose} />
      <View
        accessibilityViewIsModal
        style={[
          styles.sheet,
          { maxHeight: height * 0.7, paddingBottom: Math.max(24, bottomInset + 8), backgroundColor: colors.panel, borderColor: colors.line },
        ]}
      >
        <View style={[styles.grabber, { backgroundColor: colors.line }]} />
        <View style={styles.head}>
          <Icon name="information-circle" size={22} color={colors.accent} />
          <Text role="heading" aria-level={2} style={[styles.title, { color: colors.text }]}>
            {title}
          </Text>
        </View>
        <ScrollView style={styles.scroll} contentContainerStyle={styles.paragraphs}>
          {paragraphs.map((paragraph) => (
            <Text key={paragraph} style={[styles.paragraph, { color: colors.muted }]}>
              {paragraph}
            </Text>
          ))}
        </ScrollView>
        <Pressable
          role="button"
          onPress={onClose}
          {...focusProps}
          style={({ pressed }) => [styles.confirm, { backgroundColor: colors.primary, opacity: pressed ? 0.8 : 1 }, focusStyle, focusStyle && ringOutside]}
        >
          <Text style={[styles.confirmLabel, { color: colors.onPrimary }]}>Got it</Text>
        </Pressable>
      </View>
    </Modal>
  );
}

/**
 * The automatic top margin pushes the sheet down to the edge. Without growth in `scroll`, short
 * paragraphs leave the sheet low; its shrinking lets long ones give way to the height limit.
 */
const styles = StyleSheet.create({
  scrim: { backgroundColor: SCRIM },
  sheet: {
    marginTop: "auto",
    borderWidth: 1,
    borderTopLeftRadius: radiusTokens.lg + 8,
    borderTopRightRadius: radiusTokens.lg + 8,
    paddingTop: 8,
    paddingHorizontal: 16,
    gap: 12,
  },
  grabber: { width: 44, height: 5, borderRadius: 3, alignSelf: "center" },
  head: { flexDirection: "row", alignItems: "center", gap: 8 },
  title: { flex: 1, fontFamily: fontFamilies.semibold, fontSize: typographyTokens.sizes.title },
  scroll: { flexGrow: 0, flexShrink: 1 },
  paragraphs: { gap: 8 },
  paragraph: { fontFamily: fontFamilies.regular, fontSize: typographyTokens.sizes.body, lineHeight: 22 },
  confirm: { minHeight: 44, alignItems: "center", justifyContent: "center", borderRadius: radiusTokens.md, paddingVertical: spacingTokens.md },
  confirmLabel: { fontFamily: fontFamilies.semibold, fontSize: typographyTokens.sizes.body },
});
