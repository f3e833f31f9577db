/** The short units of Indian English, smallest first. */
const UNITS: { size: number; suffix: string }[] = [
  { size: 1, suffix: "" },
  { size: 1e3, suffix: "K" },
  { size: 1e5, suffix: "L" },
  { size: 1e7, suffix: "Cr" },
  { size: 1e10, suffix: "KCr" },
  { size: 1e12, suffix: "LCr" },
];

let engineWritesShortForms: boolean | undefined;

/** Some phones' script engines take the compact notation and write the long form all the same, Android's for currencies alone. */
export function hasCompactNotation(): boolean {
  engineWritesShortForms ??= new Intl.NumberFormat("en-IN", { style: "currency", currency: "INR", notation: "compact" }).format(150_000).endsWith("L");
  return engineWritesShortForms;
}

/** The value in its short unit: 150,000 is 1.5 with "L". */
export function compactParts(value: number, fractionDigits: number): { short: number; suffix: string } {
  const amount = Math.abs(value);
  const precision = 10 ** fractionDigits;
  const inUnits = (size: number) => Math.round((amount / size) * precision) / precision;
  const place = Math.max(
    0,
    UNITS.findLastIndex(({ size }) => size <= amount),
  );
  const next = UNITS[place + 1];
  // Rounding may fill a unit: 99,990 is 1 L, not 100 K.
  const unit = next && inUnits(UNITS[place]!.size) * UNITS[place]!.size >= next.size ? next : UNITS[place]!;
  return { short: Math.sign(value) * inUnits(unit.size), suffix: unit.suffix };
}
