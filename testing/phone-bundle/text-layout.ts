import { readFileSync } from "node:fs";
import { join } from "node:path";
import { PROJECT_ROOT } from "../../scripts/project-root";

type Font = { unitsPerEm: number; ascender: number; descender: number; charToGlyph: (letter: string) => { index: number; advanceWidth: number } };

/** Letters that are drawn alike, with their size as the user has set it. */
export type Span = { text: string; font: string; size: number; lineHeight?: number };

export type TextLayout = { width: number; height: number; lines: number; words: { text: string; width: number }[] };

const { parse } = require("opentype.js") as { parse: (file: ArrayBuffer) => Font };

const FONTS = ["Satoshi-Regular", "Satoshi-Medium", "Satoshi-Bold"] as const;

const fonts = new Map<string, Font>(FONTS.map((name) => [name, parse(new Uint8Array(readFileSync(join(PROJECT_ROOT, `assets/fonts/${name}.ttf`))).buffer)]));

/** The width of a letter that the application's fonts lack, in font sizes. */
const OTHER_LETTER = 0.6;

const widths = new Map<string, number>();

function widthOf(letter: string, font: string): number {
  const key = font + letter;
  const known = widths.get(key);
  if (known !== undefined) return known;
  const own = fonts.get(font);
  const glyph = (own ?? fonts.get("Satoshi-Regular")!).charToGlyph(letter);
  // Any other font is one of signs, which are as wide as high.
  const width = own || font === "" ? (glyph.index ? glyph.advanceWidth / 1000 : OTHER_LETTER) : 1;
  widths.set(key, width);
  return width;
}

/** Breaks a text into lines as phones do: behind spaces, hyphens and strokes, and within a word that is wider than the line. */
export function layOutText(spans: readonly Span[], room: number): TextLayout {
  const words: TextLayout["words"] = [];
  let lines = 1;
  let widest = 0;
  let line = 0;
  let word = { text: "", width: 0 };
  const endWord = (space: number) => {
    if (line > 0 && line + word.width > room + ROUNDING) {
      lines += 1;
      line = 0;
    }
    if (word.width > room + ROUNDING) {
      lines += Math.ceil(word.width / Math.max(room, 1)) - 1;
      line = room;
    } else line += word.width;
    if (word.text) words.push(word);
    widest = Math.max(widest, line);
    line += space;
    word = { text: "", width: 0 };
  };
  for (const { text, font, size } of spans) {
    for (const letter of text) {
      if (letter === "\n") {
        endWord(0);
        lines += 1;
        line = 0;
      } else if (letter === " ") endWord(size * widthOf(letter, font));
      else {
        word.text += letter;
        word.width += size * widthOf(letter, font);
        if (letter === "-" || letter === "/") endWord(0);
      }
    }
  }
  endWord(0);
  const height = Math.max(...spans.map(({ size, lineHeight }) => lineHeight ?? size * LINE_HEIGHT), 0);
  return { width: widest, height: lines * height, lines, words };
}

const ROUNDING = 0.5;

/** The height of a line in the application's fonts, in font sizes. */
const LINE_HEIGHT = 1.302;
