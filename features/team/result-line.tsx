import { StyleSheet, View } from "react-native";
import { Pill } from "@/ui/blocks/status-chip";
import { ThemedText } from "@/ui/text/themed-text";
import type { StatusTone } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";

type ResultLineProps = { label: string; tone: StatusTone; text: string; detail?: string | null };

/** What became of one call of a run. */
export function ResultLine({ label, tone, text, detail }: ResultLineProps) {
  return (
    <View style={styles.line}>
      <Pill label={label} tone={tone} />
      <ThemedText kind="label" style={styles.text}>
        {detail ? `${text} — ${detail}` : text}
      </ThemedText>
    </View>
  );
}

const styles = StyleSheet.create({
  // With large text the sentence moves below its pill.
  line: { flexDirection: "row", flexWrap: "wrap", alignItems: "center", gap: spacingTokens.sm },
  text: { flexGrow: 1, flexShrink: 1, flexBasis: 180 },
});
