/*
 * Keeps a gym's tax registration as a single record under the fixed id "current", and its tax
 * rates as separate records. Both types follow the contracts, so a change there changes them too.
 */
import type { InferOutput } from "valibot";
import type { taxSettingsOutput, taxSettingsRateOutput } from "@/contracts/payments/tax-settings";
import { recordKind } from "@/server/store/record-kind";

/** The registration fields; the base currency is the gym's own. */
export type TaxSettings = { id: "current" } & Pick<
  InferOutput<typeof taxSettingsOutput>,
  "taxRegistrationStatus" | "taxRegistrationNumber" | "taxEnabled" | "version" | "updatedAt"
>;

export type TaxRate = InferOutput<typeof taxSettingsRateOutput>;

export const taxSettings = recordKind<TaxSettings>("taxSettings");
export const taxRates = recordKind<TaxRate>("taxRates");
