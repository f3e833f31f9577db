import { contractCurrencyDigits, LARGEST_AMOUNT_MINOR } from "@/contracts/fields/currency-digits";

export const amountMaxMinor = LARGEST_AMOUNT_MINOR;

type ParsedAmount = { ok: true; minor: number } | { ok: false; error: string };

const runtimeDigits = new Map<string, number>();
const formatters = new Map<string, Intl.NumberFormat>();

/** Minor digits of a currency. Fails for one that neither the contract nor the runtime knows: a guess would change the amount. */
export function currencyDigits(currency: string): number {
  const digits = contractCurrencyDigits(currency) ?? runtimeDigits.get(currency) ?? askRuntime(currency);
  if (digits === undefined) throw new Error(`The runtime did not report digits for ${currency}`);
  runtimeDigits.set(currency, digits);
  return digits;
}

/** Reads the typed text itself, never a fraction. `label` names the amount inside the error, also where it begins a sentence. */
export function parseAmountMinor(text: string, currency: string, label: string, minimum = 1): ParsedAmount {
  const refuse = (error: string): ParsedAmount => ({ ok: false, error });
  const typed = text.trim();
  if (!typed) return refuse(`Enter ${label}.`);
  const [, whole, fraction = ""] = typed.match(/^([0-9]+)(?:\.([0-9]+))?$/) ?? [];
  if (whole === undefined) return refuse(`${label} must be digits with an optional decimal point, without symbols, commas or signs.`);
  const digits = currencyDigits(currency);
  if (fraction.length > digits) {
    return refuse(
      digits === 0
        ? `${currency} has no decimal places. Enter ${label} as a whole number.`
        : `${currency} allows at most ${digits} decimal ${digits === 1 ? "place" : "places"} for ${label}.`,
    );
  }
  const minor = Number(whole + fraction.padEnd(digits, "0"));
  if (!Number.isSafeInteger(minor) || minor > amountMaxMinor) return refuse(`${label} is too large.`);
  return minor < minimum ? refuse(`Enter ${label}.`) : { ok: true, minor };
}

/** Groups by thousands (₹100,000.00), unlike the money texts of the kit. */
export function formatAmountMinor(minor: number, currency: string): string {
  const digits = currencyDigits(currency);
  let formatter = formatters.get(currency);
  if (!formatter) {
    formatter = new Intl.NumberFormat("en-US", { style: "currency", currency, minimumFractionDigits: digits, maximumFractionDigits: digits });
    formatters.set(currency, formatter);
  }
  return formatter.format(minor / 10 ** digits);
}

function askRuntime(currency: string): number | undefined {
  try {
    return new Intl.NumberFormat("en-GB", { style: "currency", currency }).resolvedOptions().maximumFractionDigits;
  } catch {
    return undefined;
  }
}
