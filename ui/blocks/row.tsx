import { StyleSheet, Text, View } from "react-native";
import { fontFamilies, typographyTokens, useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";

/** A label at the start and its value at the end; they wrap when they do not fit side by side. */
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
  value: { flexGrow: 1, flexShrink: 1, minWidth: 0, textAlign: "right", fontFamily: fontFamilies.regular, fontSize: typographyTokens.sizes.label },
});
