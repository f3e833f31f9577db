/*
 * Draws text in the fonts, sizes and tones of the theme. `ThemedText` builds one style list and
 * hands it to one of three components: `LargeText` fits titles and headings to the screen's width,
 * `LiveText` also has its words spoken, and the plain `Text` serves the rest. The two with hooks
 * are components of their own, since a hook may not be called on a condition.
 */
import { StyleSheet, Text, type TextProps } from "react-native";
import { fontFamilies, typographyTokens, useThemeColors } from "@/ui/theme/theme";
import { useLiveText } from "./live-text";
import { useWholeWords } from "./text-scale";
import { unbroken } from "./unbroken";

export type TextTone = "text" | "muted" | "accent" | "danger" | "warning" | "success";

/** A screen's title, a heading within it, what a row of a list is about, running text, the texts of rows and controls, and notes. */
type TextKind = "title" | "heading" | "row" | "body" | "label" | "caption";

type ThemedTextProps = TextProps & { kind?: TextKind; strong?: boolean; tone?: TextTone };

/** The tone's colour wins over one in `style`. With `aria-live`, its words are heard on phones too. */
export function ThemedText({ kind, strong = false, tone = "text", style, children, ...text }: ThemedTextProps) {
  const colors = useThemeColors();
  // Later entries win: a fitted size replaces that of the kind, the caller's `style` may replace
  // both, and the tone's colour comes last.
  const look = (size?: TextProps["style"]) => [
    kind && kinds[kind],
    strong && styles.strong,
    size,
    style,
    { color: colors[TONES.includes(tone) ? tone : "text"] },
  ];
  if (kind === "title" || kind === "heading") {
    return (
      <LargeText {...text} kind={kind} look={look}>
        {children}
      </LargeText>
    );
  }
  const Drawn = text["aria-live"] ? LiveText : Text;
  return (
    <Drawn {...text} style={look()}>
      {typeof children === "string" ? unbroken(children) : children}
    </Drawn>
  );
}

function LiveText(text: TextProps) {
  // Only a plain string can be spoken; nested elements give null, and nothing is announced.
  useLiveText(typeof text.children === "string" ? text.children : null);
  return <Text {...text} />;
}

type LargeTextProps = TextProps & { kind: "title" | "heading"; look: (size: TextProps["style"]) => TextProps["style"] };

function LargeText({ kind, look, ...text }: LargeTextProps) {
  return <Text {...text} style={look(useWholeWords(kind, text.children))} />;
}

/**
 * Looked up at run time: a tone from outside the type falls back to the usual text colour.
 */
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
