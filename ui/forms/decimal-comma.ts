/**
 * Every form reads a point, which the phone's pad for amounts lacks where a region writes "12,50". An Arabic decimal sign never
 * stands between thousands.
 */
export function withDecimalPoint(typed: string, region?: string): string {
  const text = typed.replace("\u066b", ".");
  return text.includes(",") && new Intl.NumberFormat(region).format(0.5).includes(",") ? text.replace(",", ".") : text;
}
