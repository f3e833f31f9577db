/*
 * Shapes the tax settings as they are read and written, and ties them to two paths. Both writes
 * answer with the whole settings plus `replayed`, so the caller has the versions at hand without a
 * second read. The registration fields and base currency share one version while rates carry their
 * own, so a write names the version of just the record that it touches. Inputs refuse unknown
 * fields, whereas outputs drop them.
 */
import * as v from "valibot";
import { declare } from "@/contracts/fields/declare";
import {
  clientRefSchema,
  currencySchema,
  instant,
  integerFrom,
  isoDateSchema,
  nameText,
  nonNegativeInteger,
  positiveInteger,
  text,
  uuidText,
} from "@/contracts/fields/fields";
import {
  TAX_RATE_NAME_MAX_LENGTH,
  taxRateBasisPointsSchema,
  taxRateEffectiveFromSchema,
  taxRateLimit,
  taxRegistrationNumberSchema,
  taxRegistrationStatusSchema,
  taxSettingsChangeReasonSchema,
} from "./tax-setting-fields";

export const currencyMinorUnitExponentSchema = integerFrom(0, 4);

/**
 * Zero must stay in range: it is the version sent for a rate that does not exist yet.
 */
const expectedVersion = integerFrom(0, 2_000_000_000);

/**
 * `version` is positive here, which leaves 0 free to mean "not created". The date takes no 2000 to
 * 2100 check on the way out; that range binds the upsert input.
 */
export const taxSettingsRateOutput = v.object({
  id: uuidText,
  name: text(1, 60),
  rateBasisPoints: taxRateBasisPointsSchema,
  effectiveFrom: isoDateSchema,
  enabled: v.boolean(),
  version: positiveInteger,
  createdAt: instant,
  createdBy: uuidText,
  updatedAt: instant,
  updatedBy: uuidText,
});

/**
 * A `true` in `statutoryTaxDocumentsEnabled` fails the parse. Version 0 and a null `updatedAt` are
 * both valid.
 */
export const taxSettingsOutput = v.object({
  baseCurrency: currencySchema,
  currencyMinorUnitExponent: currencyMinorUnitExponentSchema,
  taxRegistrationStatus: taxRegistrationStatusSchema,
  taxRegistrationNumber: v.nullable(text(1, 20)),
  taxEnabled: v.boolean(),
  statutoryTaxDocumentsEnabled: v.literal(false),
  rates: v.pipe(v.array(taxSettingsRateOutput), v.maxLength(taxRateLimit)),
  /** Of the registration fields and the base currency; each rate has a version of its own. */
  version: nonNegativeInteger,
  updatedAt: v.nullable(instant),
  canEdit: v.boolean(),
});

export const taxSettingsUpdateInput = v.strictObject({
  expectedVersion,
  baseCurrency: currencySchema,
  taxRegistrationStatus: taxRegistrationStatusSchema,
  taxRegistrationNumber: v.nullable(taxRegistrationNumberSchema),
  taxEnabled: v.boolean(),
  reason: v.optional(taxSettingsChangeReasonSchema),
  requestKey: clientRefSchema,
});

/**
 * With a null `rateId`, version 0 passes and version 3 is refused; with an id, the check accepts
 * whatever version the field allows.
 */
export const taxSettingsRateUpsertInput = v.pipe(
  v.strictObject({
    rateId: v.nullable(uuidText),
    expectedVersion,
    name: nameText(TAX_RATE_NAME_MAX_LENGTH),
    rateBasisPoints: taxRateBasisPointsSchema,
    effectiveFrom: taxRateEffectiveFromSchema,
    enabled: v.boolean(),
    reason: v.optional(taxSettingsChangeReasonSchema),
    requestKey: clientRefSchema,
  }),
  v.check((rate) => rate.rateId !== null || rate.expectedVersion === 0, "A new tax rate starts at version 0."),
);

export const taxSettingsWriteOutput = v.object({ settings: taxSettingsOutput, replayed: v.boolean() });

export const taxSettingsContract = {
  get: declare({ method: "GET", path: "/tax-settings", summary: "Read the gym tax and base currency settings", output: taxSettingsOutput }),
  update: declare({
    method: "POST",
    path: "/tax-settings",
    summary: "Change the gym registration fields and base currency",
    input: taxSettingsUpdateInput,
    output: taxSettingsWriteOutput,
  }),
  upsertRate: declare({
    method: "POST",
    path: "/tax-settings/rates",
    summary: "Create or change one named gym tax rate",
    input: taxSettingsRateUpsertInput,
    output: taxSettingsWriteOutput,
  }),
};
