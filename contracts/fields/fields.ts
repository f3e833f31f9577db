import * as v from "valibot";
import { isRealCalendarDate } from "./calendar-date";
import { CURRENCY_CODES } from "./currency-codes";
import { TIME_ZONES } from "./time-zones";
import {
  DATE_PATTERN,
  EMAIL_MAX_LENGTH,
  EMAIL_PATTERN,
  MOBILE_NUMBER_MAX_LENGTH,
  MOBILE_NUMBER_PATTERN,
  NAME_MAX_LENGTH,
  typedName,
  UUID_PATTERN,
} from "./typed-texts";

/*
 * The words with which every record describes its fields. Several checks that the validator library brings mean
 * something else (its UUID refuses unusual versions, its dates accept 30 February), so records take them from here.
 * Order within a field: trim, lower-case, length, pattern, refinement.
 */

export const nonEmptyText = v.pipe(v.string(), v.minLength(1));

export const text = (min: number, max: number) => v.pipe(v.string(), v.minLength(min), v.maxLength(max));

export const trimmedText = (min: number, max: number) => v.pipe(v.string(), v.trim(), v.minLength(min), v.maxLength(max));

/** The name of a person, a place or a thing; at least one character of it can be seen. */
export const nameText = (max: number) => v.pipe(v.string(), v.transform(typedName), v.minLength(1), v.maxLength(max));

/** A UUID in either case; it stays as sent. */
export const uuidText = v.pipe(v.string(), v.regex(UUID_PATTERN));

/** A UUID that the validated record holds in lower case. */
export const lowerCasedUuid = v.pipe(v.string(), v.toLowerCase(), v.regex(UUID_PATTERN));

export const finiteNumber = v.pipe(v.number(), v.finite());

export const integer = v.pipe(v.number(), v.integer());

export const integerFrom = (min: number, max: number, tooHigh?: string) => v.pipe(v.number(), v.integer(), v.minValue(min), v.maxValue(max, tooHigh));

export const positiveInteger = v.pipe(v.number(), v.integer(), v.minValue(1));

export const nonNegativeInteger = v.pipe(v.number(), v.integer(), v.minValue(0));

/** For the paging and range fields of GET procedures: a text that holds a number counts as that number. */
const coercedNumber = v.pipe(v.union([v.number(), v.pipe(v.string(), v.trim(), v.minLength(1), v.transform(Number))]), v.number(), v.finite());

export const coercedIntegerFrom = (min: number, max: number) => v.pipe(coercedNumber, v.integer(), v.minValue(min), v.maxValue(max));

/** 72.3 has one decimal although 72.3 / 0.1 is no whole number in floating point. */
export const atMostDecimals = (digits: number, message?: string) =>
  v.check<number, string | undefined>((value) => {
    const scaled = value * 10 ** digits;
    return Math.abs(scaled - Math.round(scaled)) < 0.000001;
  }, message);

const TIME_OF_DAY = "(?:[01]\\d|2[0-3]):[0-5]\\d:[0-5]\\d";

function instantMatching(fraction: string, zone: string) {
  const pattern = new RegExp(`^\\d{4}-\\d{2}-\\d{2}T${TIME_OF_DAY}${fraction}${zone}$`);
  return v.pipe(
    v.string(),
    v.check((value) => pattern.test(value) && isRealCalendarDate(value.slice(0, 10))),
  );
}

/** A UTC date-time text with "Z"; an offset is refused. */
export const instant = instantMatching("(?:\\.\\d+)?", "Z");

export const instantWithDigits = (digits: 3 | 6) => instantMatching(`\\.\\d{${digits}}`, "Z");

export const dateTimeWithOffset = instantMatching("(?:\\.\\d+)?", "(?:Z|[+-](?:[01]\\d|2[0-3]):[0-5]\\d)");

/** A real calendar date without messages of its own. */
export const isoDate = v.pipe(v.string(), v.check(isRealCalendarDate));

/** A day in the gym's own time zone. A text of the wrong form gives one message, not two. */
export const isoDateSchema = v.pipe(
  v.string(),
  v.regex(DATE_PATTERN, "Enter a date as YYYY-MM-DD."),
  v.check((value) => !DATE_PATTERN.test(value) || isRealCalendarDate(value), "Enter a real calendar date."),
);

export const emailSchema = v.pipe(v.string(), v.trim(), v.toLowerCase(), v.maxLength(EMAIL_MAX_LENGTH), v.regex(EMAIL_PATTERN, "Enter a valid email address."));

export const fullNameSchema = nameText(NAME_MAX_LENGTH);

export const mobileNumberSchema = v.pipe(
  v.string(),
  v.trim(),
  v.minLength(1),
  v.maxLength(MOBILE_NUMBER_MAX_LENGTH),
  v.regex(MOBILE_NUMBER_PATTERN, "Enter a valid mobile number."),
);

export const businessNameSchema = nameText(NAME_MAX_LENGTH);

export const citySchema = nameText(80);

export const branchNameSchema = nameText(NAME_MAX_LENGTH);

export const currencySchema = v.picklist(CURRENCY_CODES);

export const timezoneSchema = v.picklist(TIME_ZONES);

export const codeSchema = v.pipe(v.string(), v.trim(), v.regex(/^\d{6}$/, "Enter the six-digit code from your email."));

/** The raw text is measured before its blanks and punctuation go. */
export const phoneSchema = v.pipe(
  v.string(),
  v.trim(),
  v.maxLength(32),
  v.transform((value) => value.replace(/[\s().-]/g, "")),
  v.regex(/^\+[1-9]\d{1,14}$/, "Enter a phone in E.164 form."),
);

/** The key under which a write may be sent again without being done twice. */
export const clientRefSchema = trimmedText(1, 128);
