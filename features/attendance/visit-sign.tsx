import { StyleSheet, View } from "react-native";
import { formatTime } from "@/ui/text/display-dates";
import { ThemedText } from "@/ui/text/themed-text";
import { Icon } from "@/ui/theme/icon";
import { toneColors, useThemeColors } from "@/ui/theme/theme";
import { radiusTokens, spacingTokens } from "@/ui/theme/tokens";

type CheckInSignProps = {
  name: string;
  at: string;
  /** Still on this phone. */
  waits?: boolean;
};

/** Who is in, and since when: to be seen at a glance, with the phone lying on the desk. */
export function CheckInSign({ name, at, waits = false }: CheckInSignProps) {
  const colors = toneColors(useThemeColors(), waits ? "pending" : "success");
  return (
    <View style={[styles.sign, { backgroundColor: colors.bg }]}>
      <Icon name={waits ? "phone-portrait" : "checkmark-circle"} size={56} color={colors.fg} />
      <View style={styles.words}>
        <ThemedText kind="heading">{name}</ThemedText>
        <ThemedText kind="title">{formatTime(at)}</ThemedText>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  sign: { flexDirection: "row", alignItems: "center", gap: spacingTokens.md, borderRadius: radiusTokens.md, padding: spacingTokens.md },
  words: { flex: 1 },
});
