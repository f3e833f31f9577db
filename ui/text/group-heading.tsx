import { StyleSheet } from "react-native";
import { spacingTokens } from "@/ui/theme/tokens";
import { ThemedText } from "./themed-text";

/** Names a group of fields or rows below a panel's or a sheet's own heading. */
export function GroupHeading({ text, tone }: { text: string; tone?: "muted" }) {
  return (
    <ThemedText kind="label" strong tone={tone} role="heading" aria-level={3} style={styles.heading}>
      {text}
    </ThemedText>
  );
}

const styles = StyleSheet.create({ heading: { paddingTop: spacingTokens.xs } });
