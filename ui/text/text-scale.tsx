import { createContext, type ReactNode, use, useState } from "react";
import { StyleSheet, Text, useWindowDimensions } from "react-native";
import { typographyTokens } from "@/ui/theme/theme";

/** 2 for a user who has made texts twice as large. */
const TextScale = createContext(1);

const PROBE_HEIGHT = 15;

/** An unseen text tells how large texts really are: a browser says to nobody that the user has enlarged them. */
export function TextScaleProvider({ children }: { children: ReactNode }) {
  const [scale, setScale] = useState(1);
  return (
    <TextScale value={scale}>
      <Text
        aria-hidden
        importantForAccessibility="no"
        // Phones round a line's height to whole dots: in steps, texts of usual size are drawn once.
        onLayout={({ nativeEvent }) => setScale(Math.round((20 * nativeEvent.layout.height) / PROBE_HEIGHT) / 20)}
        style={styles.probe}
      >
        A
      </Text>
      {children}
    </TextScale>
  );
}

/** Whether what stands side by side needs a line each. */
export function useIsLargeText(): boolean {
  return use(TextScale) > 1.2;
}

/** The room that a word lacks: the margins of the screen with the bell, or those of a card in it with its info button. */
const LARGE_TEXTS = {
  title: { size: typographyTokens.sizes.headline, margins: 88 },
  heading: { size: typographyTokens.sizes.title, margins: 106 },
};

const SMALLEST_PART = 0.6;

/** Makes a title or heading smaller where large text on a narrow screen would break its longest word or an amount. */
export function useWholeWords(kind: keyof typeof LARGE_TEXTS, text: ReactNode): { fontSize: number } {
  const { size, margins } = LARGE_TEXTS[kind];
  const { width } = useWindowDimensions();
  return { fontSize: Math.min(size, Math.max(size * SMALLEST_PART, (width - margins) / useWidestWord(text))) };
}

/** How wide the longest word of a title or heading is drawn. */
export function useLongestWord(kind: keyof typeof LARGE_TEXTS, text: string): number {
  return useWidestWord(text) * useWholeWords(kind, text).fontSize;
}

/** In font sizes. */
function useWidestWord(text: ReactNode): number {
  const words = [text]
    .flat()
    .join("")
    .split(/[\s-]+/);
  return Math.max(...words.map(widthOf)) * use(TextScale);
}

/** In font sizes, as the bold letters are drawn: rather too wide than too narrow. */
function widthOf(word: string): number {
  return [...word].reduce((width, letter) => width + (LETTER_WIDTHS.find(([letters]) => letters.test(letter))?.[1] ?? 0.65), 0);
}

const LETTER_WIDTHS: [letters: RegExp, width: number][] = [
  [/[.,:;'’·ijlI]/, 0.28],
  [/[frt1()]/, 0.43],
  [/[mwMW%]/, 0.95],
  [/[A-Z\d]/, 0.7],
];

const styles = StyleSheet.create({ probe: { position: "absolute", opacity: 0, fontSize: 10, lineHeight: PROBE_HEIGHT } });
