const SHOWN_DIGITS = 3;

/** Leaves the country code and the last digits; at least two digits are always hidden. */
export function maskPhone(phone: string): string {
  const prefix = /^\+\d{1,3} ?/.exec(phone)?.[0] ?? "";
  const rest = phone.slice(prefix.length);
  let hidden = countDigits(rest) - Math.min(SHOWN_DIGITS, Math.max(0, countDigits(rest) - 2));
  return prefix + rest.replace(/\d/g, (digit) => (hidden-- > 0 ? "•" : digit));
}

const countDigits = (text: string) => text.replace(/\D/g, "").length;
