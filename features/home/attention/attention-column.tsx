import type { ReactNode } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import { ThemedText } from "@/ui/text/themed-text";
import { sharedStyles } from "@/ui/theme/shared-styles";
import { fontFamilies, typographyTokens } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";

/** The screen while it has no list to show. */
export function AttentionColumn({ children }: { children: ReactNode }) {
  return (
    <ScrollView contentContainerStyle={attentionColumnStyle}>
      <AttentionHeading />
      {children}
    </ScrollView>
  );
}

/** It scrolls with what follows: with large text it would else take half the screen for good. */
export function AttentionHeading() {
  return (
    <View style={styles.heading}>
      <ThemedText role="heading" aria-level={1} style={styles.title}>
        Needs attention
      </ThemedText>
      <ThemedText tone="muted" style={sharedStyles.meta}>
        Follow-ups first, then saves this phone could not send.
      </ThemedText>
    </View>
  );
}

export const attentionColumnStyle = { width: "100%", maxWidth: 640, alignSelf: "center", padding: spacingTokens.lg, gap: spacingTokens.md } as const;

const styles = StyleSheet.create({
  heading: { gap: spacingTokens.xs },
  title: { fontFamily: fontFamilies.bold, fontSize: typographyTokens.sizes.headline },
});
