/*
 * Formats minor units with Indian digit grouping: at two digits, 15000000 INR reads
 * "₹1,50,000.00".
 */
import { contractCurrencyDigits } from "@/contracts/fields/currency-digits";

/** An amount as people write it: "₹1,500.00". */
export function amountText(amountMinor: number, currency: string): string {
  // Two digits are assumed where none are known.
  const digits = contractCurrencyDigits(currency) ?? 2;
  const format = new Intl.NumberFormat("en-IN", { style: "currency", currency, minimumFractionDigits: digits, maximumFractionDigits: digits });
  return format.format(amountMinor / 10 ** digits);
}
