import type { ReactNode } from "react";
import { KeyboardAvoidingView, ScrollView, StyleSheet } from "react-native";
import { SafeAreaView } from "react-native-safe-area-context";
import { fontFamilies, typographyTokens, useThemeColors } from "@/ui/theme";
import { ThemedText } from "@/ui/themed-text";
import { spacingTokens } from "@/ui/tokens";

type StartShellProps = {
  title: string;
  children: ReactNode;
  /** For a short content that stands in the middle of the screen. */
  centered?: boolean;
};

/** The frame of the screens before the gym: one column under a heading. */
export function StartShell({ title, children, centered = false }: StartShellProps) {
  const colors = useThemeColors();
  return (
    <KeyboardAvoidingView behavior="padding" style={[styles.screen, { backgroundColor: colors.background }]}>
      <SafeAreaView style={styles.screen}>
        <ScrollView role="main" keyboardShouldPersistTaps="handled" contentContainerStyle={[styles.column, centered && styles.centered]}>
          <ThemedText role="heading" aria-level={1} style={styles.title}>
            {title}
          </ThemedText>
          {children}
        </ScrollView>
      </SafeAreaView>
    </KeyboardAvoidingView>
  );
}

/** The running text of these screens. */
export function StartText({ text }: { text: string }) {
  return (
    <ThemedText tone="muted" style={styles.text}>
      {text}
    </ThemedText>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  column: {
    flexGrow: 1,
    width: "100%",
    maxWidth: 520,
    alignSelf: "center",
    paddingHorizontal: spacingTokens.lg,
    paddingVertical: spacingTokens.xl,
    gap: spacingTokens.lg,
  },
  centered: { justifyContent: "center" },
  title: { fontFamily: fontFamilies.semibold, fontSize: typographyTokens.sizes.headline, lineHeight: 34 },
  text: { fontFamily: fontFamilies.regular, fontSize: typographyTokens.sizes.body, lineHeight: 21 },
});
