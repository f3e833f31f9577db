/*
 * Draws a series as bars, with an optional second series as wider, paler bars behind them. The
 * selection hook gives the measured width and the chosen index; the geometry turns values into
 * heights, and the frame shows and speaks the chosen value. Until the first layout the width is 0:
 * the header already has its words, but no bar is drawn.
 */
import Svg, { Rect } from "react-native-svg";
import { formatNumber } from "@/ui/text/money-format";
import { useThemeColors } from "@/ui/theme/theme";
import { ChartFrame, type SeriesProps } from "./chart-frame";
import { barHeights, CHART_PAD } from "./chart-geometry";
import { chartColor, useChartPalette } from "./chart-palette";
import { useChartSelection } from "./chart-selection";

export type CompareSeries = { label: string; values: readonly number[] };

type BarChartProps = SeriesProps & {
  /** A second series behind the bars, ignored unless it has as many values. */
  compare?: CompareSeries;
};

const GAP = 6;
const NARROWEST_BAR = 4;

export function BarChart({ title, values, labels, formatValue = (value) => formatNumber(value), color, height = 180, compare }: BarChartProps) {
  const colors = useThemeColors();
  const palette = useChartPalette();
  const { width, selected, drawingProps } = useChartSelection(values.length);
  // A comparison of another length is dropped here for both the bars and the words, so the indexes
  // below fit both series.
  const compared = compare?.values.length === values.length ? compare : null;

  // Both series go through one call to share one scale. The compared heights follow the values:
  // with 5 values, the first of them is at index 5.
  const heights = barHeights([...values, ...(compared?.values ?? [])], height - 2 * CHART_PAD);
  const slot = (width - 2 * CHART_PAD) / values.length;
  // A width of 216 and 5 values give slots of 40 and bars of 34, the first at x = 8 + 3 = 11. With
  // 100 values a slot is 2 wide, and the bars of 4 overlap.
  const barWidth = Math.max(NARROWEST_BAR, slot - GAP);
  const barAt = (index: number, barHeight: number) => ({
    x: CHART_PAD + slot * index + (slot - barWidth) / 2,
    y: Math.max(CHART_PAD, height - CHART_PAD - barHeight),
    height: Math.max(0, barHeight),
  });

  const label = selected === null ? "" : labels?.[selected];
  // Each part brings its own separator, so a missing label leaves no stray dot.
  const details = (label ? ` · ${label}` : "") + (compared && selected !== null ? ` · ${compared.label} ${formatValue(compared.values[selected] ?? 0)}` : "");
  return (
    <ChartFrame
      title={title}
      selected={selected === null ? null : { value: formatValue(values[selected]!), details }}
      height={height}
      drawingProps={drawingProps}
    >
      {width > 0 ? (
        <Svg width={width} height={height} pointerEvents="none">
          {compared?.values.map((_, index) => {
            const bar = barAt(index, heights[values.length + index]!);
            // biome-ignore lint/suspicious/noArrayIndexKey: a bar is its place in the series.
            return <Rect key={index} {...bar} x={bar.x - 1.5} width={barWidth + 3} rx={3} fill={colors.muted} opacity={0.22} />;
          })}
          {values.map((_, index) => (
            <Rect
              // biome-ignore lint/suspicious/noArrayIndexKey: a bar is its place in the series.
              key={index}
              {...barAt(index, heights[index]!)}
              width={barWidth}
              rx={3}
              fill={color ?? chartColor(palette, 0)}
              opacity={index === selected ? 1 : 0.35}
            />
          ))}
        </Svg>
      ) : null}
    </ChartFrame>
  );
}
