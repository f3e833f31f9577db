import { CURRENCY_CODES } from "./currency-codes";

const UNUSUAL_DIGITS: Record<string, number> = { JPY: 0, KRW: 0, VND: 0, BHD: 3, KWD: 3, OMR: 3 };

/**
 * Minor digits of each currency of a gym. Script engines disagree with each other here (some say 0 for PKR, IDR and HUF),
 * so phone and server read this table; it is null for a code outside the list.
 */
export function contractCurrencyDigits(code: string): number | null {
  return (CURRENCY_CODES as readonly string[]).includes(code) ? (UNUSUAL_DIGITS[code] ?? 2) : null;
}

/** The highest amount of one record of money, in minor units. */
export const LARGEST_AMOUNT_MINOR = 100_000_000_000;
