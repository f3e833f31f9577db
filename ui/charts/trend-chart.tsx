/*
 * Draws a line over a tinted area and marks the selected point on it. The selection hook supplies
 * the width, from which the points are computed, and the selected index, which picks both the
 * marked point and the value shown by the frame. The hook's `drawingProps` go to the frame, while
 * the drawing itself lets touches through.
 */
import { View } from "react-native";
import Svg, { Circle, Path } from "react-native-svg";
import { formatNumber } from "@/ui/text/money-format";
import { useThemeColors } from "@/ui/theme/theme";
import { ChartFrame, type SeriesProps } from "./chart-frame";
import { areaPath, CHART_PAD, polylinePath, seriesPoints } from "./chart-geometry";
import { chartColor, useChartPalette } from "./chart-palette";
import { useChartSelection } from "./chart-selection";

type TrendChartProps = SeriesProps & {
  showHeader?: boolean;
  /** The width of the line. */
  emphasis?: number;
};

/**
 * A lower chart, say of height 30, also renders an empty view with this minimum height.
 */
const TOUCH_HEIGHT = 44;

export function TrendChart({
  title,
  values,
  labels,
  formatValue = (value) => formatNumber(value),
  color,
  height = 180,
  showHeader = true,
  emphasis = 2,
}: TrendChartProps) {
  const colors = useThemeColors();
  const palette = useChartPalette();
  const { width, selected, drawingProps } = useChartSelection(values.length);
  const points = seriesPoints(values, width, height);
  // Undefined without a selection or without a point at that index, and then the whole drawing is
  // left out, not just the mark.
  const marked = selected === null ? undefined : points[selected];
  const stroke = color ?? chartColor(palette, 0);
  // A missing label leaves the details empty, so no separating dot is shown.
  const label = selected === null ? "" : labels?.[selected];
  return (
    <ChartFrame
      title={title}
      selected={selected === null ? null : { value: formatValue(values[selected]!), details: label ? ` · ${label}` : "" }}
      showHeader={showHeader}
      height={height}
      drawingProps={drawingProps}
    >
      {marked ? (
        <>
          <Svg width={width} height={height} pointerEvents="none">
            <Path d={areaPath(points, height - CHART_PAD)} fill={stroke} fillOpacity={0.18} />
            <Path d={polylinePath(points)} fill="none" stroke={stroke} strokeWidth={emphasis} strokeLinecap="round" strokeLinejoin="round" />
            <Circle cx={marked.x} cy={marked.y} r={5} fill={colors.panel} stroke={stroke} strokeWidth={2} />
          </Svg>
          {height < TOUCH_HEIGHT ? <View style={{ minHeight: TOUCH_HEIGHT }} /> : null}
        </>
      ) : null}
    </ChartFrame>
  );
}
