/** Layout pixels of a drawing: x grows to the right, y downward. */
export type ChartPoint = { x: number; y: number };

/** A slice's share of the total, and its angles in degrees, clockwise from where the ring starts. */
export type DonutArc = { fraction: number; startAngle: number; endAngle: number };

/** The room that every chart leaves between its drawing and the edge. */
export const CHART_PAD = 8;

/** The first of 1, 2, 5 and 10 times a power of ten that is not below the value. */
export function niceCeiling(value: number): number {
  if (!(value > 0)) return 1;
  const magnitude = 10 ** Math.floor(Math.log10(value));
  return [1, 2, 5].map((step) => step * magnitude).find((bound) => bound >= value) ?? 10 * magnitude;
}

/** Evenly spaced ticks from 0 to the nice upper bound of the largest value; with a single tick, that bound alone. */
export function niceTicks(max: number, count: number): number[] {
  const top = niceCeiling(max);
  const ticks = Math.max(1, Math.floor(count));
  return ticks === 1 ? [top] : Array.from({ length: ticks }, (_, index) => (top * index) / (ticks - 1));
}

/** Maps the domain onto the range; inputs outside the domain count as its nearer end. */
export function scaleLinear(d0: number, d1: number, r0: number, r1: number): (input: number) => number {
  if (d0 === d1) return () => (r0 + r1) / 2;
  return (input) => r0 + ((Math.min(Math.max(input, d0), d1) - d0) * (r1 - r0)) / (d1 - d0);
}

export function seriesPoints(values: readonly number[], width: number, height: number, pad = CHART_PAD): ChartPoint[] {
  if (values.length === 0 || !(width > 0) || !(height > 0)) return [];
  const middle = width / 2;
  const x = values.length === 1 ? () => middle : scaleLinear(0, values.length - 1, pad, width - pad);
  const y = scaleLinear(0, niceCeiling(Math.max(0, ...values)), height - pad, pad);
  return values.map((value, index) => ({ x: x(index), y: y(value) }));
}

export function polylinePath(points: readonly ChartPoint[]): string {
  return points.map(({ x, y }, index) => `${index === 0 ? "M" : "L"} ${coordinate(x)} ${coordinate(y)}`).join(" ");
}

/** The line through the points, closed along the baseline. */
export function areaPath(points: readonly ChartPoint[], baseline: number): string {
  const first = points[0];
  const last = points.at(-1);
  if (!first || !last) return "";
  return `${polylinePath(points)} L ${coordinate(last.x)} ${coordinate(baseline)} L ${coordinate(first.x)} ${coordinate(baseline)} Z`;
}

export function barHeights(values: readonly number[], height: number): number[] {
  if (values.length === 0 || !(height > 0)) return [];
  return values.map(scaleLinear(0, niceCeiling(Math.max(0, ...values)), 0, height));
}

/** Values of 0 and below keep their place with an empty arc. */
export function donutSlices(values: readonly number[]): DonutArc[] {
  const counted = values.map((value) => Math.max(value || 0, 0));
  const total = counted.reduce((sum, value) => sum + value, 0);
  let angle = 0;
  return counted.map((value) => {
    const fraction = total > 0 ? value / total : 0;
    const startAngle = angle;
    angle += fraction * 360;
    return { fraction, startAngle, endAngle: angle };
  });
}

/** The value nearest to a tap, with the values evenly spaced between the pads. */
export function nearestIndex(x: number, count: number, width: number, pad = CHART_PAD): number {
  const step = (width - 2 * pad) / (count - 1);
  if (count <= 1 || !(step > 0)) return 0;
  return Math.min(Math.max(Math.round((x - pad) / step), 0), count - 1);
}

/** At most three decimals, never an exponent: some SVG readers refuse one. */
function coordinate(value: number): string {
  return String(Math.round(value * 1000) / 1000 || 0);
}
