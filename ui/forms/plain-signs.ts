/** Marks for the direction of writing, which copied phone numbers carry, and blanks without width. The joiners of Indian names are none of them. */
const UNSEEN = /[\u00ad\u061c\u200b\u200e\u200f\u202a-\u202e\u2060\u2066-\u2069\ufeff]/g;

/**
 * A line as others type it, since texts that only look the same would neither find each other nor pass a check: iPhones type
 * D’Souza, and contacts keep their numbers together with blanks and hyphens at which no line breaks.
 */
export function withPlainSigns(typed: string): string {
  return typed
    .replace(UNSEEN, "")
    .replace(/\s/g, " ")
    .replace(/[\u2010\u2011]/g, "-")
    .replace(/[‘’]/g, "'");
}

/** Phones set to Marathi, Bengali, Urdu or Arabic may type the digits of that script. */
export function withPlainDigits(typed: string): string {
  return typed.replace(/\p{Nd}/gu, (digit) => String(digitValue(digit.codePointAt(0)!)));
}

/** Each script has its ten digits in a row, from zero on. */
function digitValue(digit: number): number {
  let before = 0;
  while (/\p{Nd}/u.test(String.fromCodePoint(digit - before - 1))) before += 1;
  return before % 10;
}
