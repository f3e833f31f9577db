import { CHART_PAD } from "@/ui/charts/chart-geometry";

type Segment = { y: number; height: number };

const GAP = 6;
const NARROWEST = 6;
const WIDEST = 26;

/** Places stacked bars in a drawing: `values` holds the layers of each bar, from the bottom up. Negative ones take no room. */
export function stackBars(values: readonly (readonly number[])[], { width, height }: { width: number; height: number }) {
  const layers = values.map((bar) => bar.map((value) => Math.max(0, value)));
  const totals = layers.map((bar) => bar.reduce((total, value) => total + value, 0));
  const largest = Math.max(1, ...totals);
  const slot = values.length > 0 ? (width - 2 * CHART_PAD) / values.length : 0;
  const barWidth = Math.max(NARROWEST, Math.min(WIDEST, slot - GAP));
  const bars = layers.map((bar, place) => {
    let below = 0;
    const segments = bar.map((value): Segment => {
      const layer = (value / largest) * (height - 2 * CHART_PAD);
      below += layer;
      return { y: Math.max(CHART_PAD, height - CHART_PAD - below), height: layer };
    });
    return { x: CHART_PAD + slot * place + (slot - barWidth) / 2, segments };
  });
  return { bars, barWidth, hasData: totals.some((total) => total > 0) };
}
