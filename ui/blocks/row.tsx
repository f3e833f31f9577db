import { StyleSheet, Text, View } from "react-native";
import { fontFamilies, typographyTokens, useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";

/** A label at the start and its value at the end; one of several lines stands below its label and is read like any text. */
export function Row({ label, value }: { label: string; value: string }) {
  const colors = useThemeColors();
  return (
    <View style={styles.row}>
      <Text style={[styles.label, { color: colors.muted }]}>{label}</Text>
      <Text style={[styles.value, { color: colors.text }]}>{value}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: "row", flexWrap: "wrap", justifyContent: "space-between", columnGap: spacingTokens.md },
  label: { fontFamily: fontFamilies.medium, fontSize: typographyTokens.sizes.label },
  value: { flexShrink: 1, minWidth: 0, marginLeft: "auto", fontFamily: fontFamilies.regular, fontSize: typographyTokens.sizes.label },
});
