import * as v from "valibot";
import { integerFrom, isoDateSchema, trimmedText } from "@/contracts/fields/fields";
import { REASON_MAX_LENGTH } from "@/contracts/fields/typed-texts";

// What the settings forms check before they send; no record is built here.

/** The most tax rates that a gym holds. */
export const taxRateLimit = 50;

export const TAX_RATE_NAME_MAX_LENGTH = 60;

export const TAX_NUMBER_MAX_LENGTH = 20;

export const taxRegistrationStatusSchema = v.picklist(["registered", "unregistered", "unknown"]);

export const taxRegistrationNumberSchema = v.pipe(trimmedText(1, TAX_NUMBER_MAX_LENGTH), v.regex(/^[A-Z0-9]*$/, "Use upper-case letters and digits only."));

/** Hundredths of a percent: 1800 is 18 %. */
export const taxRateBasisPointsSchema = integerFrom(0, 100_000);

export const taxSettingsChangeReasonSchema = trimmedText(1, REASON_MAX_LENGTH);

const TAX_DATE_RANGE = "Enter a date between 2000-01-01 and 2100-12-31.";

/** The first failure alone is told: form, calendar, range. */
export const taxRateEffectiveFromSchema = v.pipe(
  isoDateSchema,
  v.rawCheck(({ dataset, addIssue }) => {
    if (!dataset.typed || dataset.issues) return;
    if (dataset.value < "2000-01-01" || dataset.value > "2100-12-31") addIssue({ message: TAX_DATE_RANGE });
  }),
);
