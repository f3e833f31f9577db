/*
 * Turns the texts of the setup form into the value that is sent, or into one error for each wrong
 * field. Each text passes through typedName before it is measured or compared, so blanks alone
 * count as empty. The value is null as soon as one error exists.
 */
import * as v from "valibot";
import {
  branchNameSchema,
  businessNameSchema,
  citySchema,
  currencySchema,
  fullNameSchema,
  mobileNumberSchema,
  timezoneSchema,
} from "@/contracts/fields/fields";
import { typedName } from "@/contracts/fields/typed-texts";

/** What the form holds, as typed. */
export type SetupDraft = {
  fullName: string;
  mobileNumber: string;
  businessName: string;
  city: string;
  branchName: string;
  timezone: string;
  currency: string;
};

export const EMPTY_SETUP_DRAFT: SetupDraft = {
  fullName: "",
  mobileNumber: "",
  businessName: "",
  city: "",
  branchName: "",
  timezone: "Asia/Kolkata",
  currency: "INR",
};

/** Optional texts that were left empty are missing. */
export type GymSetup = {
  fullName: string;
  mobileNumber?: string;
  businessName: string;
  city: string;
  branchName?: string;
  timezone: v.InferOutput<typeof timezoneSchema>;
  currency: v.InferOutput<typeof currencySchema>;
};

export type SetupErrors = Partial<Record<keyof SetupDraft, string>>;

const TOO_LONG = "That is too long. Shorten it and try again.";

/** Checks every field, so that all errors show at once. */
export function normalizeSetupInput(draft: SetupDraft): { value: GymSetup; errors: SetupErrors } | { value: null; errors: SetupErrors } {
  const errors: SetupErrors = {};
  const text = (field: keyof SetupDraft) => typedName(draft[field]);

  // An empty text gets the field's own message, and whatever else the schema refuses is reported
  // as too long. The text is returned even then, since the error already keeps it from leaving
  // this function.
  function required(field: keyof SetupDraft, schema: v.GenericSchema<string>, whenEmpty: string): string {
    if (!text(field)) errors[field] = whenEmpty;
    else if (!v.is(schema, text(field))) errors[field] = TOO_LONG;
    return text(field);
  }

  const fullName = required("fullName", fullNameSchema, "Enter your full name.");
  const businessName = required("businessName", businessNameSchema, "Enter your business name.");
  const city = required("city", citySchema, "Enter your city.");

  const mobileNumber = text("mobileNumber");
  // Length goes first: 21 digits are told to be too long, while "12ab56" is told to be invalid.
  if (mobileNumber.length > 20) errors.mobileNumber = TOO_LONG;
  else if (mobileNumber && !v.is(mobileNumberSchema, mobileNumber)) errors.mobileNumber = "Enter a valid mobile number.";

  const branchName = text("branchName");
  if (branchName && !v.is(branchNameSchema, branchName)) errors.branchName = TOO_LONG;

  const timezone = text("timezone") || EMPTY_SETUP_DRAFT.timezone;
  // " usd " becomes "USD"; a blank stays empty after upper-casing and so falls back to "INR".
  const currency = text("currency").toUpperCase() || EMPTY_SETUP_DRAFT.currency;
  const isKnownTimezone = v.is(timezoneSchema, timezone);
  const isKnownCurrency = v.is(currencySchema, currency);
  if (!isKnownTimezone) errors.timezone = "Choose a supported timezone.";
  if (!isKnownCurrency) errors.currency = "Choose a supported currency.";

  // The two flags repeat what errors already holds, but through them TypeScript narrows timezone
  // and currency to the schemas' types.
  if (!isKnownTimezone || !isKnownCurrency || Object.keys(errors).length > 0) return { value: null, errors };
  // Spreading an empty string adds no key, so an optional text left empty is absent from the value
  // instead of being sent as "".
  const value = { fullName, businessName, city, timezone, currency, ...(mobileNumber && { mobileNumber }), ...(branchName && { branchName }) };
  return { value, errors };
}
