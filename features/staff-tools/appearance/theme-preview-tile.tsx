/*
 * Draws a small picture of a screen as SVG, in fixed units that the view box stretches to whatever
 * frame surrounds it. The same miniature is drawn once in the base palette and, for a split
 * preview, a second time in dark on top, clipped to the right of a slanting seam. Both copies have
 * the same geometry, so shapes that cross the seam change colour there without a break.
 */
import Svg, { Circle, ClipPath, Defs, G, Polygon, Rect } from "react-native-svg";
import type { ThemePreference } from "@/ui/theme/theme-preference";
import { type PreviewPalette, THEME_PREVIEW_PALETTES, themePreviewIsSplit, themePreviewPalette } from "./theme-previews";

/**
 * Units of the view box, not of the screen. The tile button takes its frame's aspect ratio from
 * this pair, and the seam polygon repeats both as plain numbers, so a change here has to be
 * carried over there.
 */
export const PREVIEW_WIDTH = 108;
export const PREVIEW_HEIGHT = 136;

/** A screen in small, in the look that a choice gives. The prefix keeps the names of its clip paths apart from other drawings. */
export function ThemePreviewTile({ preference, idPrefix }: { preference: ThemePreference; idPrefix: string }) {
  // SVG refers to clip paths by id, so two drawings on one page with the same prefix could pick up
  // each other's shapes.
  const rounded = `${idPrefix}-rounded`;
  // The seam runs from x = 68 at the top to x = 52 at the bottom and crosses the middle at 60,
  // which leaves the dark look a little less than half of the width.
  const seam = `${idPrefix}-seam`;
  return (
    <Svg width="100%" height="100%" viewBox={`0 0 ${PREVIEW_WIDTH} ${PREVIEW_HEIGHT}`} aria-hidden>
      <Defs>
        <ClipPath id={rounded}>
          <Rect width={PREVIEW_WIDTH} height={PREVIEW_HEIGHT} rx={8} />
        </ClipPath>
        <ClipPath id={seam}>
          <Polygon points="68,0 108,0 108,136 52,136" />
        </ClipPath>
      </Defs>
      <G clipPath={`url(#${rounded})`}>
        <Miniature palette={themePreviewPalette(preference)} />
        {themePreviewIsSplit(preference) ? (
          <G clipPath={`url(#${seam})`}>
            <Miniature palette={THEME_PREVIEW_PALETTES.dark} />
          </G>
        ) : null}
      </G>
    </Svg>
  );
}

/**
 * Later shapes cover earlier ones, so the surface comes first and each card before its contents.
 * The three dots at the foot sit at x = 38, 54 and 70, which puts the middle one at half of 108.
 */
function Miniature({ palette }: { palette: PreviewPalette }) {
  const { surface, panel, line, accent, text, muted } = palette;
  // Shared by the three cards: 8 + 92 = 100 leaves the same margin of 8 on the right. Their
  // heights end at 62, 108 and 130, so the gaps between them are 6.
  const card = { x: 8, width: 92, rx: 6, fill: panel, stroke: line, strokeWidth: 1 };
  return (
    <>
      <Rect width={PREVIEW_WIDTH} height={PREVIEW_HEIGHT} fill={surface} />
      <Rect x={10} y={10} width={34} height={6} rx={3} fill={text} />
      <Circle cx={95} cy={13} r={3.5} fill={accent} />
      <Rect x={10} y={20} width={44} height={3} rx={1.5} fill={muted} />
      <Rect {...card} y={28} height={34} />
      <Rect x={16} y={37} width={26} height={3} rx={1.5} fill={muted} />
      <Rect x={16} y={45} width={40} height={7} rx={3.5} fill={text} />
      <Rect x={70} y={45} width={22} height={7} rx={3.5} fill={accent} />
      <Rect {...card} y={68} height={40} />
      {[0, 1, 2].map((row) => (
        <G key={row}>
          <Circle cx={17} cy={78 + 11 * row} r={2.5} fill={row === 0 ? accent : muted} />
          <Rect x={24} y={76.2 + 11 * row} width={row === 1 ? 48 : 58} height={3.5} rx={1.75} fill={row === 0 ? text : muted} />
        </G>
      ))}
      <Rect {...card} y={114} height={16} />
      {[0, 1, 2].map((dot) => (
        <Circle key={dot} cx={38 + 16 * dot} cy={122} r={2.5} fill={dot === 1 ? accent : muted} />
      ))}
    </>
  );
}
