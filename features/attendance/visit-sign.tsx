import { StyleSheet, View } from "react-native";
import { useNow } from "@/platform/page/clock";
import { formatDateTime, formatDayOf, formatTime } from "@/ui/text/display-dates";
import { ThemedText } from "@/ui/text/themed-text";
import { Icon } from "@/ui/theme/icon";
import { toneColors, useThemeColors } from "@/ui/theme/theme";
import { radiusTokens, spacingTokens } from "@/ui/theme/tokens";
import type { VisitSign as Sign } from "./decide-visit-sign";

type VisitSignProps = { name: string; at: string; sign: Sign };

/** Who is in, since when, and on what footing: to be seen at a glance, with the phone lying on the desk. A visit may be found again days later. */
export function VisitSign({ name, at, sign: { icon, tone, words } }: VisitSignProps) {
  const { fg, bg } = toneColors(useThemeColors(), tone);
  const isOfToday = formatDayOf(at) === formatDayOf(useNow());
  return (
    <View style={[styles.sign, { backgroundColor: bg }]}>
      <Icon name={icon} size={56} color={fg} />
      <View style={styles.words}>
        <ThemedText kind="heading">{name}</ThemedText>
        <ThemedText kind="title">{isOfToday ? formatTime(at) : formatDateTime(at)}</ThemedText>
        <ThemedText kind="body" strong>
          {words}
        </ThemedText>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  sign: { flexDirection: "row", alignItems: "center", gap: spacingTokens.md, borderRadius: radiusTokens.md, padding: spacingTokens.md },
  words: { flex: 1 },
});
