/*
 * Draws the tab's title with a fixed hint below it, and sets any children on the title's line.
 */
import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { ThemedText } from "@/ui/text/themed-text";
import { fontFamilies, typographyTokens } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";

/** Over every state of the tab, so that it stays in place while the list comes. */
export function MembersHeading({ children }: { children?: ReactNode }) {
  // A fragment, so that title line and hint each take the gap of the caller's container.
  return (
    <>
      <View style={styles.heading}>
        <ThemedText role="heading" aria-level={1} style={styles.title}>
          Members
        </ThemedText>
        {children}
      </View>
      <ThemedText kind="body" tone="muted">
        Search, open a member, or add a new one.
      </ThemedText>
    </>
  );
}

/**
 * The growing title pushes the children to the end of the line, and they wrap below it when room
 * is short.
 */
const styles = StyleSheet.create({
  heading: { minHeight: 44, flexDirection: "row", flexWrap: "wrap", alignItems: "center", gap: spacingTokens.md },
  title: { flexGrow: 1, flexShrink: 1, minWidth: 0, fontFamily: fontFamilies.bold, fontSize: typographyTokens.sizes.headline },
});
