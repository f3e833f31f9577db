import { StyleSheet, Text } from "react-native";
import { unbroken } from "@/ui/text/unbroken";
import { fontFamilies, typographyTokens, useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";
import { WrapRow } from "./wrap-row";

/** A label at the start and its value at the end; one of several lines stands below its label and is read like any text. */
export function Row({ label, value }: { label: string; value: string }) {
  const colors = useThemeColors();
  return (
    <WrapRow gap={spacingTokens.md} rowGap={0} style={styles.row}>
      <Text style={[styles.label, { color: colors.muted }]}>{label}</Text>
      <Text style={[styles.value, { color: colors.text }]}>{unbroken(value)}</Text>
    </WrapRow>
  );
}

const styles = StyleSheet.create({
  row: { justifyContent: "space-between" },
  label: { fontFamily: fontFamilies.medium, fontSize: typographyTokens.sizes.label },
  value: { maxWidth: "100%", marginLeft: "auto", fontFamily: fontFamilies.regular, fontSize: typographyTokens.sizes.label },
});
