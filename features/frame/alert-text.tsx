import { StyleSheet } from "react-native";
import { useLiveText } from "@/ui/text/live-text";
import { ThemedText } from "@/ui/text/themed-text";
import { fontFamilies, typographyTokens } from "@/ui/theme/theme";

/** What became of a save, read out as soon as it appears. */
export function AlertText({ text, tone }: { text: string; tone?: "danger" }) {
  useLiveText(text);
  return (
    <ThemedText role="alert" aria-live="assertive" tone={tone} style={styles.text}>
      {text}
    </ThemedText>
  );
}

const styles = StyleSheet.create({ text: { fontFamily: fontFamilies.regular, fontSize: typographyTokens.sizes.body, lineHeight: 20 } });
