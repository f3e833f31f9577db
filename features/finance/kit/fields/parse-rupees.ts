import { currencyDigits, minorToMajor } from "@/ui/text/money-format";

/** Commas only group: three digits after the last one, two or three between the others. Whoever writes 1456,50 means no 145,650. */
const AMOUNT = /^(\d+|\d{1,3}(?:,\d{2,3})*,\d{3})(\.(\d+))?$/;

/** A typed amount in minor units, at least 1; null for any other text. */
export function parseRupeesToMinor(text: string, currency?: string): number | null {
  return parseRupeesOrZero(text, currency) || null;
}

/**
 * The same where none is an amount too. The currency says how many decimals are taken: 5000 is 5,000 yen but 500,000 paise.
 * Made of the digits themselves, since 0.29 * 100 is not 29.
 */
export function parseRupeesOrZero(text: string, currency?: string): number | null {
  const [, whole, point, fraction = ""] = AMOUNT.exec(text.trim()) ?? [];
  const digits = currencyDigits(currency);
  if (whole === undefined || fraction.length > digits || (point && digits === 0)) return null;
  const minor = Number(whole.replaceAll(",", "") + fraction.padEnd(digits, "0"));
  return Number.isSafeInteger(minor) ? minor : null;
}

/** How a form writes an amount that it starts with: 150050 paise as 1500.5. */
export function amountText(amountMinor: number, currency?: string): string {
  return String(minorToMajor(amountMinor, currency));
}
