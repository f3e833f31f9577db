/*
 * Holds the rules between what is typed in the tax forms and what is sent. Stored values become
 * drafts made of texts, and a draft goes through validation, which gives either a cleaned payload
 * or messages keyed by field. Rates are kept as whole basis points and are percentages only in
 * drafts and on screen, so the conversions both ways have to agree. Failures of a request are put
 * into words here as well.
 */
import * as v from "valibot";
import type { FailureKind } from "@/api/read-failure";
import { CURRENCY_CODES, type CurrencyCode } from "@/contracts/fields/currency-codes";
import { REASON_MAX_LENGTH, typedName } from "@/contracts/fields/typed-texts";
import {
  TAX_NUMBER_MAX_LENGTH,
  TAX_RATE_NAME_MAX_LENGTH,
  taxRateEffectiveFromSchema,
  taxRegistrationNumberSchema,
} from "@/contracts/payments/tax-setting-fields";

/**
 * The type below is derived from this list, so a status added here won't compile until it has a
 * label.
 */
export const taxRegistrationStatuses = ["registered", "unregistered", "unknown"] as const;

type TaxRegistrationStatus = (typeof taxRegistrationStatuses)[number];

export const taxRegistrationStatusLabels: Record<TaxRegistrationStatus, string> = {
  registered: "Registered",
  unregistered: "Not registered",
  unknown: "Unknown",
};

export const currencyOptions: readonly CurrencyCode[] = CURRENCY_CODES;

export const taxRegistrationNumberMaxLength = TAX_NUMBER_MAX_LENGTH;
export const taxSettingsReasonMaxLength = REASON_MAX_LENGTH;
export const taxRateNameMaxLength = TAX_RATE_NAME_MAX_LENGTH;
/** 1000 % */
export const maxRateBasisPoints = 100_000;

type TaxFields = { baseCurrency: CurrencyCode; taxRegistrationStatus: TaxRegistrationStatus; taxRegistrationNumber: string | null; taxEnabled: boolean };

/**
 * What the form holds while it is edited. The currency is any string until validation finds it in
 * the list, and an empty registration number stands for none.
 */
export type TaxSettingsDraft = {
  baseCurrency: string;
  taxRegistrationStatus: TaxRegistrationStatus;
  taxRegistrationNumber: string;
  taxEnabled: boolean;
  reason: string;
};

/**
 * A missing number becomes an empty text for the field, and validation turns it back into null.
 * The note starts empty, as it belongs to one save and not to the settings.
 */
export function taxSettingsDraftFrom({ baseCurrency, taxRegistrationStatus, taxRegistrationNumber, taxEnabled }: TaxFields): TaxSettingsDraft {
  return { baseCurrency, taxRegistrationStatus, taxRegistrationNumber: taxRegistrationNumber ?? "", taxEnabled, reason: "" };
}

/**
 * `ok` has to be tested before `payload` or `errors` can be reached. A field without a problem has
 * no key in `errors`.
 */
type Check<Payload, Field extends string> = { ok: true; payload: Payload } | { ok: false; errors: Partial<Record<Field, string>> };

export type TaxSettingsPayload = TaxFields & { reason?: string };

/**
 * Cleans the texts first, then gathers all field errors, and only for a draft without any asks
 * whether something changed.
 */
export function validateTaxSettingsDraft(
  draft: TaxSettingsDraft,
  settings: TaxFields,
): Check<TaxSettingsPayload, "baseCurrency" | "taxRegistrationNumber" | "reason"> {
  const { taxRegistrationStatus, taxEnabled } = draft;
  const baseCurrency = currencyOptions.find((code) => code === draft.baseCurrency);
  // " gst1 " becomes "GST1", and blanks alone become null, so an emptied field removes the number
  // instead of sending an empty text.
  const taxRegistrationNumber = draft.taxRegistrationNumber.trim().toUpperCase() || null;
  const reason = draft.reason.trim();
  // Spreading `false` adds nothing, so only failed checks leave a key, and counting the keys tells
  // whether the draft is good.
  const errors = {
    ...(!baseCurrency && { baseCurrency: "Choose one of the supported currencies." }),
    ...(taxRegistrationNumber !== null &&
      !v.is(taxRegistrationNumberSchema, taxRegistrationNumber) && {
        taxRegistrationNumber: `Use up to ${taxRegistrationNumberMaxLength} letters or digits, for example a GSTIN.`,
      }),
    ...noteError(reason),
  };
  // An unknown currency already has its error; it is tested again so that the type below is a
  // known code and not undefined.
  if (!baseCurrency || Object.keys(errors).length > 0) return { ok: false, errors };
  // The cleaned values are compared, not the typed ones: with "GST1" stored, typing " gst1 " is no
  // change.
  const fields = { baseCurrency, taxRegistrationStatus, taxRegistrationNumber, taxEnabled };
  // A note alone is no change.
  const isSame = (Object.keys(fields) as (keyof TaxFields)[]).every((field) => fields[field] === settings[field]);
  // The errors have no key for the form as a whole, so this one is filed under the first field.
  if (isSame) return { ok: false, errors: { baseCurrency: "Change at least one setting before saving." } };
  // An empty note is left out of the payload altogether, not sent as an empty text.
  return { ok: true, payload: { ...fields, ...(reason && { reason }) } };
}

/**
 * Both callers trim the note first, so blanks around it don't count. A note of exactly the maximum
 * length passes.
 */
function noteError(reason: string): { reason?: string } {
  return reason.length > taxSettingsReasonMaxLength ? { reason: `Keep the note within ${taxSettingsReasonMaxLength} characters.` } : {};
}

export type TaxRateDraft = { name: string; ratePercent: string; effectiveFrom: string; enabled: boolean; reason: string };

type RateFields = { name: string; rateBasisPoints: number; effectiveFrom: string; enabled: boolean };

export function emptyTaxRateDraft(effectiveFrom: string): TaxRateDraft {
  return { name: "", ratePercent: "", effectiveFrom, enabled: false, reason: "" };
}

export function taxRateDraftFrom({ name, rateBasisPoints, effectiveFrom, enabled }: RateFields): TaxRateDraft {
  return { name, ratePercent: percentText(rateBasisPoints), effectiveFrom, enabled, reason: "" };
}

/** 1850 basis points read "18.5%". */
export function formatBasisPoints(basisPoints: number): string {
  return `${percentText(basisPoints)}%`;
}

/**
 * Whole percentages are written without decimals. Others get two, less one closing zero: 1850
 * gives "18.50" and then "18.5", while 1805 stays "18.05".
 */
function percentText(basisPoints: number): string {
  const percent = basisPoints / 100;
  return Number.isInteger(percent) ? String(percent) : percent.toFixed(2).replace(/0$/, "");
}

export type TaxRatePayload = RateFields & { reason?: string };

/**
 * Reports every faulty field at once. Unlike the settings check it doesn't compare with the stored
 * rate, so an unchanged one passes.
 */
export function validateTaxRateDraft(draft: TaxRateDraft): Check<TaxRatePayload, "name" | "ratePercent" | "effectiveFrom" | "reason"> {
  const { effectiveFrom, enabled } = draft;
  const name = typedName(draft.name);
  // A string is the message, a number the rate. The tests below go by type because 0 is a valid
  // rate and would fail a test for truth.
  const rate = readPercent(draft.ratePercent);
  const reason = draft.reason.trim();
  const errors = {
    ...((name.length < 1 || name.length > taxRateNameMaxLength) && { name: `Enter a name of 1 to ${taxRateNameMaxLength} characters.` }),
    ...(typeof rate === "string" && { ratePercent: rate }),
    ...(!v.is(taxRateEffectiveFromSchema, effectiveFrom) && { effectiveFrom: "Enter a date between 2000-01-01 and 2100-12-31." }),
    ...noteError(reason),
  };
  if (typeof rate === "string" || Object.keys(errors).length > 0) return { ok: false, errors };
  return { ok: true, payload: { name, rateBasisPoints: rate, effectiveFrom, enabled, ...(reason && { reason }) } };
}

/** The rate in basis points, or what is wrong with the text. */
function readPercent(text: string): number | string {
  const typed = text.trim();
  if (!typed) return "Enter a rate percentage.";
  // Four digits are let through because the limit of 1000 has four; 9999 is caught by the limit
  // below. Signs, ".5" and "18," are refused here.
  if (!/^\d{1,4}(\.\d{1,2})?$/.test(typed)) return "Use digits with at most two decimal places, for example 18 or 18.5.";
  // Rounding is needed because 0.29 * 100 is 28.999999999999996, and basis points have to be
  // whole: this gives 29.
  const basisPoints = Math.round(Number(typed) * 100);
  return basisPoints > maxRateBasisPoints ? "The rate cannot exceed 1000%." : basisPoints;
}

/**
 * A conflict can have several causes that its kind doesn't tell apart, so the text names them all.
 * Kinds without a case of their own get the general message.
 */
export function taxFailureCopy(kind: FailureKind): string {
  switch (kind) {
    case "forbidden":
      return "Only the gym owner can change these settings.";
    case "conflict":
      return "These values conflict with what the API already has (a stale version, a reused request key or a duplicate rate name). Reload and try again.";
    case "invalid":
      return "Tovrek did not accept these values. Check the fields.";
    default:
      return "The settings service could not complete this request. Try again.";
  }
}
