import { createContext, type ReactNode, use, useState } from "react";
import { useWindowDimensions } from "react-native";
import { typographyTokens } from "@/ui/theme/theme";
import { TextScaleProbe } from "./large-text-probe";

/** 2 for a user who has made texts twice as large. */
const TextScale = createContext(1);

export function TextScaleProvider({ children }: { children: ReactNode }) {
  const [scale, setScale] = useState(1);
  return (
    <TextScale value={scale}>
      <TextScaleProbe onChange={setScale} />
      {children}
    </TextScale>
  );
}

/** The margins are those of the screen and of a card; for a heading, of a tile in the card too. */
const LARGE_TEXTS = {
  title: { size: typographyTokens.sizes.headline, margins: 64 },
  heading: { size: typographyTokens.sizes.title, margins: 92 },
};

const SMALLEST_PART = 0.6;

/** Makes a title or heading smaller where large text on a narrow screen would break its longest word or an amount. */
export function useWholeWords(kind: keyof typeof LARGE_TEXTS, text: ReactNode): { fontSize: number } {
  const scale = use(TextScale);
  const { width } = useWindowDimensions();
  const { size, margins } = LARGE_TEXTS[kind];
  const words = [text]
    .flat()
    .join("")
    .split(/[\s-]+/);
  const widest = Math.max(...words.map(widthOf)) * scale;
  return { fontSize: Math.min(size, Math.max(size * SMALLEST_PART, (width - margins) / widest)) };
}

/** In font sizes, rather too wide than too narrow. */
function widthOf(word: string): number {
  const narrow = word.match(/[.,:;'’ijlI]/g)?.length ?? 0;
  return 0.3 * narrow + 0.67 * (word.length - narrow);
}
