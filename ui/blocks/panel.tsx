import { type ReactNode, useId } from "react";
import { StyleSheet, Text, View } from "react-native";
import { InfoButton } from "@/ui/sheets/info-button";
import { useWholeWords } from "@/ui/text/text-scale";
import { fontFamilies, type ThemeColors, typographyTokens, useThemeColors } from "@/ui/theme/theme";
import { radiusTokens, spacingTokens } from "@/ui/theme/tokens";

type PanelProps = {
  title: string;
  children?: ReactNode;
  /** An explanation behind an info button: one text, or a list of paragraphs. */
  info?: string | readonly string[];
  /** A control at the end of the title row. */
  action?: ReactNode;
};

/** A titled card. */
export function Panel({ title, children, info, action }: PanelProps) {
  const colors = useThemeColors();
  const titleId = useId();
  const size = useWholeWords("heading", title);
  const heading = (
    <Text nativeID={titleId} style={[styles.title, size, { color: colors.text }, Boolean(info || action) && styles.titleInRow]}>
      {title}
    </Text>
  );
  return (
    <View accessibilityRole="summary" aria-labelledby={titleId} style={cardStyle(colors)}>
      {info || action ? (
        <View style={styles.head}>
          {heading}
          {action}
          {info ? <InfoButton title={title} body={info} /> : null}
        </View>
      ) : (
        heading
      )}
      {children}
    </View>
  );
}

export function cardStyle(colors: ThemeColors) {
  return [styles.card, { backgroundColor: colors.panel, borderColor: colors.line }];
}

const styles = StyleSheet.create({
  card: { borderWidth: 1, borderRadius: radiusTokens.lg, padding: spacingTokens.lg, gap: spacingTokens.sm },
  // With large text the controls move below a title whose longest word leaves them no room.
  head: { flexDirection: "row", flexWrap: "wrap", alignItems: "center", gap: spacingTokens.sm },
  title: { fontFamily: fontFamilies.semibold, fontSize: typographyTokens.sizes.title },
  titleInRow: { flex: 1, maxWidth: "100%" },
});
