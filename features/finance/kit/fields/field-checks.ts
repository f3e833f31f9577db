/** What the forms' own checks are made of. Amounts come as minor units, null where the field held none. */

/** "At least ₹1" in the sentences is said of one minor unit. */
export function isAmount(minor: number | null): minor is number {
  return minor !== null && minor >= 1;
}

export function hasText(text: string, longest = Number.POSITIVE_INFINITY): boolean {
  const { length } = text.trim();
  return length > 0 && length <= longest;
}

export function isOneOf(value: string | null, choices: readonly string[]): boolean {
  return value !== null && choices.includes(value);
}
