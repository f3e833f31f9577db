/*
 * Pins the numbers of the chart geometry: scales, points, paths, bars, ring slices and taps, with
 * the edge cases that would otherwise put NaN or stray shapes into a drawing.
 */
import { areaPath, barHeights, donutSlices, nearestIndex, niceCeiling, niceTicks, polylinePath, scaleLinear, seriesPoints } from "./chart-geometry";

// For 201 the power of ten is 100: 100 and 200 are too low, so 500 is taken. For 7, none of 1, 2
// and 5 reaches, which leaves 10. Zero, negatives and NaN give 1, so a scale always has a length.
test.each([
  [0, 1],
  [-5, 1],
  [Number.NaN, 1],
  [0.3, 0.5],
  [1, 1],
  [1.01, 2],
  [7, 10],
  [11, 20],
  [201, 500],
  [1000, 1000],
])("the nice bound above %d is %d", (value, bound) => expect(niceCeiling(value)).toBe(bound));

test("ticks share the way up to the nice bound, and a single tick is the bound", () => {
  expect([niceTicks(7, 3), niceTicks(7, 0)]).toEqual([[0, 5, 10], [10]]);
});

test("a scale holds its input inside the domain, and a domain without length gives the middle", () => {
  const scale = scaleLinear(0, 10, 100, 0);
  expect([scale(-1), scale(5), scale(11), scaleLinear(3, 3, 0, 10)(99)]).toEqual([100, 50, 0, 5]);
});

// With a height of 180 and pads of 8, the baseline is at 172 and the top at 8. The single 5 is its
// own nice bound and so stands at the top.
test.each([
  { rule: "one value stands in the middle", values: [5], points: [{ x: 100, y: 8 }] },
  {
    rule: "the ends stand on the pads, and a negative value on the baseline",
    values: [0, -4, 10],
    points: [
      { x: 8, y: 172 },
      { x: 100, y: 172 },
      { x: 192, y: 8 },
    ],
  },
])("$rule", ({ values, points }) => expect(seriesPoints(values, 200, 180)).toEqual(points));

test("before the first layout there is nothing to draw", () => {
  expect([seriesPoints([1, 2], 0, 180), barHeights([1, 2], 0)]).toEqual([[], []]);
});

test("paths have at most three decimals and never an exponent", () => {
  const points = [
    { x: 8, y: 172 },
    { x: 100.12345, y: 1e-9 },
  ];
  expect(polylinePath(points)).toBe("M 8 172 L 100.123 0");
  expect(areaPath(points, 172)).toBe("M 8 172 L 100.123 0 L 100.123 172 L 8 172 Z");
  expect(areaPath([], 172)).toBe("");
});

// The largest value, 7, makes the scale end at 10, so 3 becomes 3 / 10 of 164.
test("bars share one scale, and a negative value has no height", () => {
  const [first, second, third] = barHeights([3, 7, -2], 164);
  expect(first).toBeCloseTo(49.2);
  expect(second).toBeCloseTo(114.8);
  expect(third).toBe(0);
});

test("a slice of nothing keeps its place in the ring", () => {
  expect(donutSlices([1, 0, 3]).map(({ startAngle, endAngle }) => [startAngle, endAngle])).toEqual([
    [0, 90],
    [90, 90],
    [90, 360],
  ]);
  // A total of 0 must not be divided by; each fraction is then 0.
  expect(donutSlices([0, -1])).toEqual([
    { fraction: 0, startAngle: 0, endAngle: 0 },
    { fraction: 0, startAngle: 0, endAngle: 0 },
  ]);
});

// Five values in a width of 216 stand (216 - 16) / 4 = 50 apart. The tap at 33 is halfway, 25 /
// 50, and rounds up to 1; places beyond the ends are held to the first and last value.
test.each([
  { x: 8, index: 0 },
  { x: 33, index: 1 },
  { x: 300, index: 4 },
  { x: -40, index: 0 },
])("a tap at $x means value $index of five", ({ x, index }) => expect(nearestIndex(x, 5, 216)).toBe(index));
