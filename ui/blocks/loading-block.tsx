import { StyleSheet, Text } from "react-native";
import { useAwaited } from "@/ui/loading/in-order";
import { useWaitingLine } from "@/ui/loading/use-waiting-line";
import { useSpokenText } from "@/ui/text/live-text";
import { fontFamilies, typographyTokens, useThemeColors } from "@/ui/theme/theme";

/** `what` is a short phrase in lower case, such as "today's arrivals". */
export function LoadingBlock({ what }: { what: string }) {
  const colors = useThemeColors();
  const usual = `Loading ${what}…`;
  const line = useWaitingLine(usual);
  // What takes longer than usual keeps nothing else back.
  useAwaited(line === usual);
  // As a live region it would be read at once, and most have gone by then.
  useSpokenText(line);
  return <Text style={[styles.line, { color: colors.muted }]}>{line}</Text>;
}

const styles = StyleSheet.create({
  line: { fontFamily: fontFamilies.regular, fontSize: typographyTokens.sizes.body, lineHeight: 19 },
});
