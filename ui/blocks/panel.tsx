import { type ReactNode, useId } from "react";
import { StyleSheet, View } from "react-native";
import { InfoButton } from "@/ui/sheets/info-button";
import { type ThemeColors, useThemeColors } from "@/ui/theme/theme";
import { radiusTokens, spacingTokens } from "@/ui/theme/tokens";
import { HeadingRow } from "./heading-row";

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
  return (
    <View accessibilityRole="summary" aria-labelledby={titleId} style={cardStyle(colors)}>
      <HeadingRow kind="heading" level={2} text={title} nativeID={titleId}>
        {action}
        {info ? <InfoButton title={title} body={info} /> : null}
      </HeadingRow>
      {children}
    </View>
  );
}

export function cardStyle(colors: ThemeColors) {
  return [styles.card, { backgroundColor: colors.panel, borderColor: colors.line }];
}

const styles = StyleSheet.create({
  card: { borderWidth: 1, borderRadius: radiusTokens.lg, padding: spacingTokens.lg, gap: spacingTokens.sm },
});
