/*
 * Reads and changes a gym's tax registration, base currency and tax rates. The registration is a
 * single record and each rate has its own; both carry a version that a change must name, so that
 * nobody overwrites what they haven't seen. The currency is kept on the gym itself. Every change
 * ends by reading the whole answer anew, which hands the caller the next versions.
 */
import type { CurrencyCode } from "@/contracts/fields/currency-codes";
import { contractCurrencyDigits } from "@/contracts/fields/currency-digits";
import { taxRateLimit } from "@/contracts/payments/tax-setting-fields";
import { type GymCall, isOwner } from "@/server/calls/call";
import { family } from "@/server/calls/family";
import { gyms } from "@/server/records/gyms";
import { type TaxSettings, taxRates, taxSettings } from "@/server/records/payments/tax-registration";
import type { Records } from "@/server/store/records";
import { refuse } from "@/server/store/refusal";

/**
 * Stands in until the first update is stored. That update must therefore expect version 0, and it
 * is saved as version 1.
 */
const UNTOUCHED: TaxSettings = {
  id: "current",
  taxRegistrationStatus: "unknown",
  taxRegistrationNumber: null,
  taxEnabled: false,
  version: 0,
  updatedAt: null,
};

export const taxSettingsFamily = family("taxSettings", {
  get: { run: settingsAnswer },

  update: {
    allow: isOwner,
    key: { field: "requestKey", space: "taxSettings.update" },
    run: (call, { expectedVersion, baseCurrency, taxRegistrationStatus, taxRegistrationNumber, taxEnabled }) => {
      const { records, gym, now, feed } = call;
      const { version } = registration(records);
      if (expectedVersion !== version) refuse(409, "The tax settings were changed since they were read.");
      records.put(taxSettings, { id: "current", taxRegistrationStatus, taxRegistrationNumber, taxEnabled, version: version + 1, updatedAt: now });
      // The gym is written and its change announced only when the currency really differs.
      if (baseCurrency !== gym.currency) {
        records.put(gyms, { ...gym, currency: baseCurrency });
        feed.changed("businessProfile", gym.id);
      }
      return { settings: settingsAnswer(call), replayed: false };
    },
  },

  upsertRate: {
    allow: isOwner,
    key: { field: "requestKey", space: "taxSettings.upsertRate" },
    run: (call, { rateId, expectedVersion, name, rateBasisPoints, effectiveFrom, enabled }) => {
      const { records, now, assignment } = call;
      // A null id means a new rate; an id that isn't on record is refused.
      const known = rateId === null ? null : records.need(taxRates, rateId, "This tax rate was not found.");
      // A new rate counts as version 0 and is stored as 1; the next change must then send 1.
      if (expectedVersion !== (known?.version ?? 0)) refuse(409, "This tax rate was changed since it was read.");
      // The rate itself is left out, so it can keep its name, and can still be changed when the
      // gym is at the limit.
      const others = records.all(taxRates).filter(({ id }) => id !== rateId);
      // Disabled rates hold their names too, and case makes no difference: "gst" clashes with
      // "GST".
      if (others.some((rate) => rate.name.toLowerCase() === name.toLowerCase())) refuse(409, "Another tax rate already has this name.");
      if (others.length >= taxRateLimit) refuse(400, `A gym holds at most ${taxRateLimit} tax rates.`);
      // A change keeps the id and who created the rate when; only a new rate takes these from the
      // call.
      records.put(taxRates, {
        id: known?.id ?? crypto.randomUUID(),
        name,
        rateBasisPoints,
        effectiveFrom,
        enabled,
        version: expectedVersion + 1,
        createdAt: known?.createdAt ?? now,
        createdBy: known?.createdBy ?? assignment.id,
        updatedAt: now,
        updatedBy: assignment.id,
      });
      return { settings: settingsAnswer(call), replayed: false };
    },
  },
});

function registration(records: Records): TaxSettings {
  return records.get(taxSettings, "current") ?? UNTOUCHED;
}

function settingsAnswer(call: Pick<GymCall, "records" | "gym" | "assignment">) {
  const { id: _, ...settings } = registration(call.records);
  // Read from the records, because call.gym still holds the old currency after an update in the
  // same call.
  const baseCurrency = call.records.need(gyms, call.gym.id, "This gym was not found.").currency as CurrencyCode;
  // A currency without known digits is taken to have 2.
  return {
    ...settings,
    baseCurrency,
    currencyMinorUnitExponent: contractCurrencyDigits(baseCurrency) ?? 2,
    statutoryTaxDocumentsEnabled: false as const,
    rates: call.records.all(taxRates).toReversed(),
    canEdit: isOwner(call),
  };
}
