import { StyleSheet, Text, type TextProps } from "react-native";
import { fontFamilies, typographyTokens, useThemeColors } from "@/ui/theme/theme";
import { unbrokenDates } from "./display-dates";
import { useWholeWords } from "./text-scale";

export type TextTone = "text" | "muted" | "accent" | "danger" | "warning" | "success";

/** A screen's title, a heading within it, what a row of a list is about, running text, the texts of rows and controls, and notes. */
type TextKind = "title" | "heading" | "row" | "body" | "label" | "caption";

type ThemedTextProps = TextProps & { kind?: TextKind; strong?: boolean; tone?: TextTone };

/** The tone's colour wins over one in `style`. */
export function ThemedText(props: ThemedTextProps) {
  const { kind, children } = props;
  return kind === "title" || kind === "heading" ? (
    <LargeText {...props} kind={kind} />
  ) : (
    <PlainText {...props}>{typeof children === "string" ? unbrokenDates(children) : children}</PlainText>
  );
}

function LargeText({ kind, style, ...text }: ThemedTextProps & { kind: "title" | "heading" }) {
  const size = useWholeWords(kind, text.children);
  return <PlainText {...text} kind={kind} style={[size, style]} />;
}

function PlainText({ kind, strong = false, tone = "text", style, ...text }: ThemedTextProps) {
  const colors = useThemeColors();
  return <Text {...text} style={[kind && kinds[kind], strong && styles.strong, style, { color: colors[TONES.includes(tone) ? tone : "text"] }]} />;
}

const TONES: readonly TextTone[] = ["text", "muted", "accent", "danger", "warning", "success"];

const { sizes } = typographyTokens;

const kinds = StyleSheet.create({
  title: { fontFamily: fontFamilies.bold, fontSize: sizes.headline },
  heading: { fontFamily: fontFamilies.semibold, fontSize: sizes.title },
  row: { fontFamily: fontFamilies.medium, fontSize: sizes.rowTitle },
  body: { fontFamily: fontFamilies.regular, fontSize: sizes.body, lineHeight: 20 },
  label: { fontFamily: fontFamilies.regular, fontSize: sizes.label },
  caption: { fontFamily: fontFamilies.regular, fontSize: sizes.caption, lineHeight: 17 },
});

const styles = StyleSheet.create({ strong: { fontFamily: fontFamilies.semibold } });
