/*
 * Draws a short label with a dot before it on a rounded, tinted ground. One tone decides both
 * colours: the foreground goes to the dot and the text, the background to the chip.
 */
import { StyleSheet, Text, View } from "react-native";
import { fontFamilies, type StatusTone, toneColors, typographyTokens, useThemeColors } from "@/ui/theme/theme";
import { radiusTokens } from "@/ui/theme/tokens";

type StatusChipProps = { label: string; tone?: StatusTone };

export function StatusChip({ label, tone = "info" }: StatusChipProps) {
  const { fg, bg } = toneColors(useThemeColors(), tone);
  return (
    <View style={styles.place}>
      <View style={[styles.chip, { backgroundColor: bg }]}>
        <View style={[styles.dot, { backgroundColor: fg }]} />
        <Text style={[styles.label, { color: fg }]}>{label}</Text>
      </View>
    </View>
  );
}

/**
 * Passes its props on as they are, so a missing tone becomes "info" here as well.
 */
export function Pill(props: StatusChipProps) {
  return <StatusChip {...props} />;
}

/**
 * Place, chip and label may all shrink; if one of them could not, a long label would push past the
 * edge instead of wrapping.
 */
const styles = StyleSheet.create({
  // The chip keeps its own width in a column, and its place across in a row.
  place: { flexDirection: "row", flexShrink: 1 },
  chip: {
    flexShrink: 1,
    flexDirection: "row",
    alignItems: "center",
    gap: 6,
    borderRadius: radiusTokens.lg,
    paddingHorizontal: 10,
    paddingVertical: 4,
  },
  dot: { width: 7, height: 7, borderRadius: 4 },
  label: { flexShrink: 1, fontFamily: fontFamilies.semibold, fontSize: typographyTokens.sizes.caption },
});
