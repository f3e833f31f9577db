import type { ReactNode } from "react";
import { StyleSheet } from "react-native";
import { Panel } from "@/ui/blocks/panel";
import { ThemedText } from "@/ui/text/themed-text";
import { fontFamilies, typographyTokens } from "@/ui/theme/theme";

/** Says why a screen has no content yet, with the way on below. */
export function TextPanel({ title, text, children }: { title: string; text: string; children?: ReactNode }) {
  return (
    <Panel title={title}>
      <ThemedText tone="muted" style={styles.text}>
        {text}
      </ThemedText>
      {children}
    </Panel>
  );
}

const styles = StyleSheet.create({
  text: { fontFamily: fontFamilies.regular, fontSize: typographyTokens.sizes.body, lineHeight: 20 },
});
