import { currencyDigits, minorToMajor } from "@/ui/text/money-format";

/**
 * A typed amount in minor units, at least 1; null for any other text. Commas may stand anywhere. The currency says how many
 * decimals are taken: 5000 is 5,000 yen but 500,000 paise. Made of the digits themselves, since 0.29 * 100 is not 29.
 */
export function parseRupeesToMinor(text: string, currency?: string): number | null {
  const [, whole, point, fraction = ""] = /^(\d+)(\.(\d+))?$/.exec(text.trim().replaceAll(",", "")) ?? [];
  const digits = currencyDigits(currency);
  if (whole === undefined || fraction.length > digits || (point && digits === 0)) return null;
  const minor = Number(whole + fraction.padEnd(digits, "0"));
  return Number.isSafeInteger(minor) && minor >= 1 ? minor : null;
}

/** How a form writes an amount that it starts with: 150050 paise as 1500.5. */
export function amountText(amountMinor: number, currency?: string): string {
  return String(minorToMajor(amountMinor, currency));
}
