import * as v from "valibot";
import { LARGEST_AMOUNT_MINOR } from "@/contracts/fields/currency-digits";
import { clientRefSchema, instant, integerFrom, trimmedText } from "@/contracts/fields/fields";

// Words that the records of money share.

const TOO_HIGH = "This amount is too high to be recorded.";

export const amountMinor = integerFrom(1, LARGEST_AMOUNT_MINOR, TOO_HIGH);

export const amountMinorOrZero = integerFrom(0, LARGEST_AMOUNT_MINOR, TOO_HIGH);

/** A sum of many amounts, or a count of records. */
export const totalFromZero = integerFrom(0, Number.MAX_SAFE_INTEGER);

/** Any three capital letters, also a code that no gym can choose. */
export const currencyLetters = v.pipe(v.string(), v.regex(/^[A-Z]{3}$/));

/** When money moved, as its source tells it. */
export const reportedSourceTime = v.pipe(
  instant,
  v.check((value) => !/\.\d{4,}Z$/.test(value), "Use no more than millisecond precision for a reported source time."),
);

const hasNoNul = (value: string) => !value.includes("\u0000");

/** The NUL test comes after trimming and the bounds. */
export const trimmedTextWithoutNul = (max: number, message: string) => v.pipe(trimmedText(1, max), v.check(hasNoNul, message));

export const requestKeyWithoutNul = (message: string) => v.pipe(clientRefSchema, v.check(hasNoNul, message));
