import { formatCompactCurrency, formatCurrency, minorToMajor } from "./chart-format";

export {
  CHART_CURRENCY,
  CHART_LOCALE,
  currencyDigits,
  formatCompactCurrency,
  formatCurrency,
  formatNumber,
  formatPercent,
  minorToMajor,
  wholePercents,
} from "./chart-format";

export function formatMinorCurrency(amountMinor: number, currency?: string): string {
  return formatCurrency(minorToMajor(amountMinor, currency), { currency });
}

export function formatCompactMinorCurrency(amountMinor: number, currency?: string): string {
  return formatCompactCurrency(minorToMajor(amountMinor, currency), { currency });
}
