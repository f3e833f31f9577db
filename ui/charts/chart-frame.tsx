import type { ReactNode } from "react";
import { StyleSheet, Text, View } from "react-native";
import { Pressable } from "@/ui/theme/pressable";
import { fontFamilies, typographyTokens, useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";
import type { useChartSelection } from "./chart-selection";

/** What bar and trend charts draw. */
export type SeriesProps = {
  title: string;
  values: readonly number[];
  labels?: readonly string[];
  formatValue?: (value: number) => string;
  color?: string;
  height?: number;
};

type ChartFrameProps = {
  title: string;
  /** Formatted value of the selected place, and what follows it in smaller type; null without values. */
  selected: { value: string; details: string } | null;
  showHeader?: boolean;
  height: number;
  drawingProps: ReturnType<typeof useChartSelection>["drawingProps"];
  /** The drawing, once its width is known. */
  children: ReactNode;
};

/** What bar and trend charts share: the header, the area that is tapped, and the words for a screen reader. */
export function ChartFrame({ title, selected, showHeader = true, height, drawingProps, children }: ChartFrameProps) {
  const colors = useThemeColors();
  return (
    <View accessible role="img" aria-label={`${title}: ${selected ? selected.value + selected.details : "no data"}`} style={styles.chart}>
      {showHeader ? (
        <>
          <Text style={[styles.title, { color: colors.text }]}>{title}</Text>
          <Text style={[styles.value, { color: colors.text }]}>
            {selected ? selected.value : "No data yet"}
            {selected?.details ? <Text style={[styles.meta, { color: colors.muted }]}>{selected.details}</Text> : null}
          </Text>
        </>
      ) : null}
      <Pressable repeats testID="chart-drawing" aria-hidden tabIndex={-1} {...drawingProps} style={{ minHeight: height }}>
        {children}
      </Pressable>
      {selected ? null : <Text style={[styles.meta, { color: colors.muted }]}>Nothing to plot for this period yet.</Text>}
    </View>
  );
}

const styles = StyleSheet.create({
  chart: { gap: spacingTokens.xs },
  title: { fontFamily: fontFamilies.medium, fontSize: typographyTokens.sizes.label },
  value: { fontFamily: fontFamilies.bold, fontSize: typographyTokens.sizes.title },
  meta: { fontFamily: fontFamilies.regular, fontSize: typographyTokens.sizes.caption },
});
