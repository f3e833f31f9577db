export type CurrencyTotal = { currency: string; amountMinor: number };

type ReportRow = CurrencyTotal & { metric?: string | null };

/** One total for each currency, by its code. With `metrics`, rows of any other metric are left out; rows without one count. */
export function totalByCurrency(rows: readonly ReportRow[], metrics?: readonly string[]): CurrencyTotal[] {
  const totals = new Map<string, number>();
  for (const { currency, amountMinor, metric } of rows) {
    if (metrics && metric && !metrics.includes(metric)) continue;
    totals.set(currency, (totals.get(currency) ?? 0) + amountMinor);
  }
  return Array.from(totals, ([currency, amountMinor]) => ({ currency, amountMinor })).sort((a, b) => (a.currency < b.currency ? -1 : 1));
}
