import { contractCurrencyDigits } from "@/contracts/fields/currency-digits";
import { compactParts, hasCompactNotation } from "./compact-number";

export const CHART_LOCALE = "en-IN";
export const CHART_CURRENCY = "INR";

type NumberOptions = Intl.NumberFormatOptions & { locale?: string };

/** Minor digits of a currency. Only codes that no gym uses are asked of the locale data, whose answers differ between engines. */
export function currencyDigits(currency: string = CHART_CURRENCY): number {
  const known = contractCurrencyDigits(currency.toUpperCase());
  if (known !== null) return known;
  try {
    return new Intl.NumberFormat(CHART_LOCALE, { style: "currency", currency }).resolvedOptions().maximumFractionDigits ?? 2;
  } catch {
    return 2;
  }
}

export function minorToMajor(amountMinor: number, currency?: string): number {
  return amountMinor / 10 ** currencyDigits(currency);
}

/** `amount` is in major units. */
export function formatCurrency(amount: number, { locale, currency = CHART_CURRENCY, ...options }: NumberOptions = {}): string {
  const digits = currencyDigits(currency);
  return numberFormat(locale, {
    minimumFractionDigits: Math.min(digits, options.maximumFractionDigits ?? digits),
    maximumFractionDigits: Math.max(digits, options.minimumFractionDigits ?? digits),
    ...options,
    style: "currency",
    currency,
  }).format(amount);
}

/** The short form of an amount in major units, such as ₹1.5L. */
export function formatCompactCurrency(amount: number, { locale, currency = CHART_CURRENCY, ...options }: NumberOptions = {}): string {
  const shortForm = { minimumFractionDigits: 0, maximumFractionDigits: 1, ...options, style: "currency", currency } as const;
  if (hasCompactNotation()) return numberFormat(locale, { ...shortForm, notation: "compact" }).format(amount);
  const { short, suffix } = compactParts(amount, shortForm.maximumFractionDigits);
  return numberFormat(locale, shortForm).format(short) + suffix;
}

export function formatMinorCurrency(amountMinor: number, currency?: string): string {
  return formatCurrency(minorToMajor(amountMinor, currency), { currency });
}

export function formatCompactMinorCurrency(amountMinor: number, currency?: string): string {
  return formatCompactCurrency(minorToMajor(amountMinor, currency), { currency });
}

export function formatNumber(value: number, { locale, ...options }: NumberOptions = {}): string {
  return numberFormat(locale, options).format(value);
}

/** `percentage` 12.5 means twelve and a half per cent. */
export function formatPercent(percentage: number, { locale, ...options }: NumberOptions = {}): string {
  return numberFormat(locale, { maximumFractionDigits: 2, ...options, style: "percent" }).format(percentage / 100);
}

/** Whole percents that add up to 100: what rounding down leaves over goes to the largest remainders. */
export function wholePercents(values: readonly number[]): number[] {
  const counted = values.map((value) => Math.max(value || 0, 0));
  const total = counted.reduce((sum, value) => sum + value, 0);
  if (!(total > 0)) return counted.map(() => 0);

  const shares = counted.map((value) => (value / total) * 100);
  const percents = shares.map(Math.floor);
  const missing = 100 - percents.reduce((sum, percent) => sum + percent, 0);
  const byRemainder = shares.map((share, index) => ({ index, remainder: share - Math.floor(share) })).sort((a, b) => b.remainder - a.remainder);
  for (const { index } of byRemainder.slice(0, missing)) percents[index]! += 1;
  return percents;
}

const formats = new Map<string, Intl.NumberFormat>();

/** Building a format is slow on phones, so each is kept. */
function numberFormat(locale = CHART_LOCALE, options: Intl.NumberFormatOptions): Intl.NumberFormat {
  const key = JSON.stringify([locale, options]);
  const kept = formats.get(key);
  if (kept) return kept;
  const format = buildNumberFormat(locale, options);
  formats.set(key, format);
  return format;
}

/** A refused locale falls back first, so that an amount keeps its currency; a refused currency counts as rupees. */
function buildNumberFormat(locale: string, options: Intl.NumberFormatOptions): Intl.NumberFormat {
  for (const candidate of [locale, CHART_LOCALE]) {
    try {
      return new Intl.NumberFormat(candidate, options);
    } catch {
      // The next one may be accepted.
    }
  }
  return new Intl.NumberFormat(CHART_LOCALE, options.style === "currency" ? { ...options, currency: CHART_CURRENCY } : options);
}
