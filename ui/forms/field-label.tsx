/*
 * Draws a label in one of two looks, picked by its ground: semibold in the text's colour on a
 * panel, medium and muted on the background.
 */
import { StyleSheet, Text } from "react-native";
import { fontFamilies, typographyTokens, useThemeColors } from "@/ui/theme/theme";

export type FieldGround = "background" | "panel";

/** Stands above a field or a group of choices. */
export function FieldLabel({ text, ground }: { text: string; ground: FieldGround }) {
  const colors = useThemeColors();
  // Later styles win, so the semibold font of plain replaces the medium one of label.
  return <Text style={[styles.label, ground === "panel" ? [styles.plain, { color: colors.text }] : { color: colors.muted }]}>{text}</Text>;
}

const styles = StyleSheet.create({
  label: { fontFamily: fontFamilies.medium, fontSize: typographyTokens.sizes.label },
  plain: { fontFamily: fontFamilies.semibold },
});
