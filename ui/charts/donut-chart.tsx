/*
 * Draws a ring of coloured arcs with the total in its centre and a legend row for each slice
 * below. The slice values become arc fractions on one path and whole percents on another, and the
 * ring, the legend and the spoken label read the results by slice index. Colours follow the same
 * index, which is what ties an arc to its swatch. Without a positive total the centre reads "No
 * data" and the spoken label leaves the shares out.
 */
import { StyleSheet, Text, View } from "react-native";
import Svg, { Circle } from "react-native-svg";
import { Share, WrapRow } from "@/ui/blocks/wrap-row";
import { formatNumber, wholePercents } from "@/ui/text/money-format";
import { fontFamilies, typographyTokens, useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";
import { donutSlices } from "./chart-geometry";
import { chartColor, useChartPalette } from "./chart-palette";

export type DonutSlice = { label: string; value: number };

type DonutChartProps = {
  title: string;
  slices: readonly DonutSlice[];
  formatValue?: (value: number) => string;
  /**
   * Width and height of the square drawing. It has to exceed `thickness`, or the radius drops to
   * zero or below.
   */
  size?: number;
  thickness?: number;
};

/**
 * Counted in characters of the formatted total: "1,250" has five and keeps the title size,
 * "12,500" has six and falls back to the label size.
 */
const LONGEST_LARGE_TOTAL = 5;

export function DonutChart({ title, slices, formatValue = (value) => formatNumber(value), size = 168, thickness = 28 }: DonutChartProps) {
  const colors = useThemeColors();
  const palette = useChartPalette();
  const values = slices.map((slice) => slice.value);
  // Negative and NaN values count as zero, so 30, -5 and NaN add up to 30. Without the fallback a
  // single NaN would spoil the whole sum.
  const total = values.reduce((sum, value) => sum + Math.max(value || 0, 0), 0);
  const arcs = donutSlices(values);
  const percents = wholePercents(values);
  const totalText = total > 0 ? formatValue(total) : "No data";

  // A stroke lies half on each side of its circle, so the radius leaves room for half the
  // thickness: 168 and 28 give 70, and the outer edge lands at 70 + 14 = 84, exactly half the
  // size.
  const radius = (size - thickness) / 2;
  const centre = size / 2;
  const circumference = 2 * Math.PI * radius;
  const ring = { cx: centre, cy: centre, r: radius, fill: "none", strokeWidth: thickness };
  const shares = slices.map((slice, index) => `${slice.label} ${percents[index]}%`).join(", ");
  return (
    <View accessible role="img" aria-label={total > 0 ? `${title}: total ${totalText}; ${shares}` : `${title}: no data`} style={styles.chart}>
      <Text style={[styles.label, { color: colors.text }]}>{title}</Text>
      <View style={styles.ring}>
        <Svg width={size} height={size}>
          <Circle {...ring} stroke={colors.track} />
          {slices.map((_, index) => {
            const { fraction, startAngle } = arcs[index]!;
            // The dash is as long as the slice and the gap is a whole circumference, so the dash
            // cannot repeat: a quarter of a ring with radius 70 is about 110 of 440. Circles start
            // at three o'clock, hence the 90 degrees taken off to start at the top. An empty slice
            // draws nothing but keeps its index, so later colours stay put.
            return fraction > 0 ? (
              <Circle
                // biome-ignore lint/suspicious/noArrayIndexKey: a slice is its place in the ring, and two may share a label.
                key={index}
                {...ring}
                stroke={chartColor(palette, index)}
                strokeLinecap="butt"
                strokeDasharray={[fraction * circumference, circumference]}
                transform={`rotate(${startAngle - 90} ${centre} ${centre})`}
              />
            ) : null;
          })}
        </Svg>
        <View style={[StyleSheet.absoluteFill, styles.centre]} pointerEvents="none">
          <Text style={[total > 0 && totalText.length <= LONGEST_LARGE_TOTAL ? styles.total : styles.label, { color: colors.text }]}>{totalText}</Text>
          {total > 0 ? <Text style={[styles.meta, { color: colors.muted }]}>Total</Text> : null}
        </View>
      </View>
      {slices.map((slice, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a slice is its place in the ring, and two may share a label.
        <WrapRow key={index} align="center" rowGap={0}>
          <View aria-hidden style={[styles.swatch, { backgroundColor: chartColor(palette, index) }]} />
          <Share least={100}>
            <Text style={[styles.label, { color: colors.text }]}>{slice.label}</Text>
          </Share>
          <Text style={[styles.share, { color: colors.muted }]}>{`${formatValue(slice.value)} · ${percents[index]}%`}</Text>
        </WrapRow>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  chart: { gap: spacingTokens.sm },
  ring: { alignSelf: "center" },
  centre: { alignItems: "center", justifyContent: "center" },
  total: { fontFamily: fontFamilies.bold, fontSize: typographyTokens.sizes.title },
  label: { fontFamily: fontFamilies.medium, fontSize: typographyTokens.sizes.label },
  meta: { fontFamily: fontFamilies.regular, fontSize: typographyTokens.sizes.caption },
  swatch: { width: 12, height: 12, borderRadius: 4 },
  share: { marginLeft: "auto", fontFamily: fontFamilies.regular, fontSize: typographyTokens.sizes.label },
});
