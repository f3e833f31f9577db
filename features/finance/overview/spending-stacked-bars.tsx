/*
 * Draws a titled chart of stacked bars with a legend, month names and a readable split of the
 * tapped month. The data and series become a grid of numbers, stackBars turns that grid into
 * positions, and the rectangles are drawn from the result. The tapped place is the only state,
 * kept by useTappedPlace; it picks the month to spell out and dims the others. Bars, data and axis
 * labels share one index, and layers share the index of the series.
 */
import { StyleSheet, View } from "react-native";
import Svg, { Rect } from "react-native-svg";
import { fixedTextSize } from "@/platform/page/fixed-text-size";
import { WrapRow } from "@/ui/blocks/wrap-row";
import { CHART_PAD } from "@/ui/charts/chart-geometry";
import { useTappedPlace } from "@/ui/charts/chart-selection";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { Pressable } from "@/ui/theme/pressable";
import { fontFamilies } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";
import type { SpendingBarDatum } from "./spending-year";
import { stackBars } from "./stack-bars";

/**
 * The key selects the amount in a datum's values and has to be unique, since it also serves as a
 * React key.
 */
export type SpendingBarSeries = { key: string; label: string; color: string };

type SpendingStackedBarsProps = {
  title: string;
  caption?: string;
  /** From the bottom of a bar up. */
  series: readonly SpendingBarSeries[];
  /**
   * One entry for each bar, in drawing order; month has to be unique because it keys the bars and
   * labels.
   */
  data: readonly SpendingBarDatum[];
  /**
   * Receives minor units, and zero for a series the month has no value for.
   */
  formatValue: (minor: number) => string;
  emptyText: string;
  height?: number;
};

/** One bar for each month; a tap reads out a month, and a second one lets it go. */
export function SpendingStackedBars({ title, caption, series, data, formatValue, emptyText, height = 180 }: SpendingStackedBarsProps) {
  // Tapping place 3 twice gives 3 and then null; tapping 3 and then 5 moves the choice to 5.
  const { width, tapped, drawingProps } = useTappedPlace(data.length, (before, place) => (place === before ? null : place));
  // A missing value becomes 0, so each bar has one layer for every series, even in a month whose
  // values are empty. The drawing relies on this when it looks up series[layer].
  const { bars, barWidth, hasData } = stackBars(
    data.map(({ values }) => series.map(({ key }) => values[key] ?? 0)),
    { width, height },
  );
  // Without a positive value a tap selects nothing, so no split appears beside the empty text. An
  // index beyond the data gives undefined as well.
  const month = hasData && tapped !== null ? data[tapped] : undefined;
  const split = month ? series.map(({ key, label }) => ({ label, value: formatValue(month.values[key] ?? 0) })) : [];
  // The whole chart is announced as one image with this label, and the drawing is hidden from
  // assistive technology. After a tap the label holds the month's name and each amount; before it,
  // a general phrase.
  const spoken = month ? [month.name, ...split.map(({ label, value }) => `${label} ${value}`)].join(", ") : hasData ? "monthly totals" : "no data";
  // The drawing waits for a known width, while the pressable holds its minimum height so the
  // content below does not jump. Layers of no height get no rectangle.
  return (
    <View accessible role="img" aria-label={`${title}: ${spoken}`} style={styles.chart}>
      <ThemedText kind="label" strong>
        {title}
      </ThemedText>
      {caption ? <Note kind="caption" text={caption} /> : null}
      {hasData ? (
        <WrapRow gap={spacingTokens.md} rowGap={0}>
          {series.map(({ key, label, color }) => (
            <View key={key} style={styles.legendEntry}>
              <View style={[styles.swatch, { backgroundColor: color }]} />
              <ThemedText kind="caption">{label}</ThemedText>
            </View>
          ))}
        </WrapRow>
      ) : null}
      <Pressable repeats aria-hidden tabIndex={-1} {...drawingProps} style={{ minHeight: height }}>
        {width > 0 && data.length > 0 ? (
          <Svg width={width} height={height} pointerEvents="none">
            {bars.flatMap((bar, place) =>
              bar.segments.map((segment, layer) =>
                segment.height > 0 ? (
                  <Rect
                    key={`${data[place]!.month} ${series[layer]!.key}`}
                    x={bar.x}
                    width={barWidth}
                    rx={2}
                    {...segment}
                    fill={series[layer]!.color}
                    opacity={month && place !== tapped ? 0.35 : 1}
                  />
                ) : null,
              ),
            )}
          </Svg>
        ) : null}
      </Pressable>
      {hasData ? (
        <>
          <View style={styles.axis}>
            {data.map((one) => (
              <ThemedText key={one.month} numberOfLines={1} allowFontScaling={false} style={[styles.axisLabel, { opacity: month && one !== month ? 0.6 : 1 }]}>
                {one.label}
              </ThemedText>
            ))}
          </View>
          {month ? (
            <>
              <ThemedText kind="label" strong>
                {month.name}
              </ThemedText>
              {split.map(({ label, value }) => (
                <WrapRow key={label} gap={spacingTokens.md} rowGap={0} style={styles.split}>
                  <Note text={label} />
                  <ThemedText kind="label">{value}</ThemedText>
                </WrapRow>
              ))}
            </>
          ) : (
            <Note kind="caption" text="Tap a month to read its split." />
          )}
        </>
      ) : (
        <Note text={emptyText} />
      )}
    </View>
  );
}

/**
 * The axis has the same side padding as the bars, and its labels share the rest equally, which
 * keeps each name under its slot.
 */
const styles = StyleSheet.create({
  chart: { gap: 6 },
  legendEntry: { flexDirection: "row", alignItems: "center", gap: 6 },
  swatch: { width: 10, height: 10, borderRadius: 2 },
  axis: { flexDirection: "row", paddingHorizontal: CHART_PAD },
  // Twelve names share the width; a tapped month is written out in the user's size.
  axisLabel: { ...fixedTextSize, flex: 1, marginHorizontal: -2, textAlign: "center", fontFamily: fontFamilies.regular, fontSize: 10 },
  split: { justifyContent: "space-between" },
});
