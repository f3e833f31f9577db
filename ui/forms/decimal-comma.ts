/** Where a region writes "12,50", the phone's pad for amounts has no point, which is what every form reads. */
export function withDecimalPoint(typed: string, region?: string): string {
  return typed.includes(",") && new Intl.NumberFormat(region).format(0.5).includes(",") ? typed.replace(",", ".") : typed;
}
