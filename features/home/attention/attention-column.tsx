import type { ReactNode } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import { ThemedText } from "@/ui/text/themed-text";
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
      <ThemedText kind="title" role="heading" aria-level={1}>
        Needs attention
      </ThemedText>
      <ThemedText kind="label" tone="muted">
        Follow-ups first, then saves this phone could not send.
      </ThemedText>
    </View>
  );
}

export const attentionColumnStyle = { width: "100%", maxWidth: 640, alignSelf: "center", padding: spacingTokens.lg, gap: spacingTokens.md } as const;

const styles = StyleSheet.create({
  heading: { gap: spacingTokens.xs },
});
