/*
 * Shows a short text under a heading, with one button to leave, in a sheet from below. Whether it
 * shows is the caller's state: a tap beside the sheet, the back request and the button all end in
 * the same `onClose`, and the sheet goes once the caller sets `visible` to false. The heading and
 * the button keep their places while the paragraphs between them give way and scroll.
 */
import { use } from "react";
import { ScrollView, StyleSheet, Text, View } from "react-native";
import { SafeAreaInsetsContext } from "react-native-safe-area-context";
import { HeadingRow } from "@/ui/blocks/heading-row";
import { ThemedText } from "@/ui/text/themed-text";
import { ringOutside } from "@/ui/theme/focus-ring";
import { Icon } from "@/ui/theme/icon";
import { Pressable } from "@/ui/theme/pressable";
import { fontFamilies, typographyTokens, useThemeColors } from "@/ui/theme/theme";
import { radiusTokens, spacingTokens } from "@/ui/theme/tokens";
import { Sheet } from "./sheet";

type InfoSheetProps = {
  visible: boolean;
  title: string;
  /**
   * Each paragraph is its own React key, so no two may be equal.
   */
  paragraphs: readonly string[];
  onClose: () => void;
};

export function InfoSheet({ visible, title, paragraphs, onClose }: InfoSheetProps) {
  const colors = useThemeColors();
  // Without a provider the inset counts as 0. The padding below takes the larger of 24 and the
  // inset plus 8: an inset of 34 gives 42, one of 10 leaves 24.
  const bottomInset = use(SafeAreaInsetsContext)?.bottom ?? 0;
  return (
    <Sheet visible={visible} title={title} tallest="70%" closeBeside="Close" onClose={onClose}>
      <View style={[styles.body, { paddingBottom: Math.max(24, bottomInset + 8) }]}>
        <HeadingRow kind="heading" level={2} text={title} icon={<Icon name="information-circle" size={22} color={colors.accent} />} />
        {/* With large text it scrolls, by keys too. */}
        <ScrollView tabIndex={0} style={styles.scroll} contentContainerStyle={styles.paragraphs}>
          {paragraphs.map((paragraph) => (
            <ThemedText key={paragraph} kind="body" tone="muted">
              {paragraph}
            </ThemedText>
          ))}
        </ScrollView>
        <Pressable
          role="button"
          onPress={onClose}
          style={({ pressed }) => [styles.confirm, { backgroundColor: colors.primary, opacity: pressed ? 0.8 : 1 }, ringOutside]}
        >
          <Text style={[styles.confirmLabel, { color: colors.onPrimary }]}>Got it</Text>
        </Pressable>
      </View>
    </Sheet>
  );
}

/**
 * Body and scroll area both have to shrink: otherwise a long text would push the button past the
 * sheet's greatest height, where it is cut off. The scroll area's negative margin equals its inner
 * padding, so the paragraphs still line up with the heading.
 */
const styles = StyleSheet.create({
  body: { flexShrink: 1, paddingTop: 16, paddingHorizontal: 16, gap: 12 },
  // Room for the ring that shows where the keys are.
  scroll: { flexGrow: 0, flexShrink: 1, marginHorizontal: -spacingTokens.sm },
  paragraphs: { gap: 8, paddingHorizontal: spacingTokens.sm },
  confirm: { minHeight: 44, alignItems: "center", justifyContent: "center", borderRadius: radiusTokens.md, paddingVertical: spacingTokens.md },
  confirmLabel: { fontFamily: fontFamilies.semibold, fontSize: typographyTokens.sizes.body },
});
