import { StyleSheet, Text } from "react-native";
import { useLiveText } from "@/ui/text/live-text";
import { fontFamilies, typographyTokens, useThemeColors } from "@/ui/theme/theme";

type StatusLineProps = {
  message?: string | null;
  /** "danger" for a failure. */
  tone?: "muted" | "danger";
};

/** The outcome of a save in one line, announced whenever it changes. */
export function StatusLine({ message, tone = "muted" }: StatusLineProps) {
  const colors = useThemeColors();
  useLiveText(message);
  if (!message) return null;
  const failed = tone === "danger";
  return (
    <Text role={failed ? "alert" : undefined} aria-live="polite" style={[styles.line, { color: failed ? colors.danger : colors.muted }]}>
      {message}
    </Text>
  );
}

const styles = StyleSheet.create({
  line: { fontFamily: fontFamilies.regular, fontSize: typographyTokens.sizes.body, lineHeight: 20 },
});
