/*
 * Turns a checked tax form into a request and reports how it went. Both hooks work alike: one
 * helper tracks the busy state and the status, and each save hands it an attempt that says how to
 * build the payload, send it, word the outcome and recognise the change in newly read settings.
 * The forms call `save` with the payload from validation, while the draft serves only to describe
 * what was entered.
 */
import { readFailure } from "@/api/read-failure";
import { hasValues } from "@/data/saves/has-values";
import { sendAttempt } from "@/data/saves/send-attempt";
import { useToldSave } from "@/data/saves/use-told-save";
import type { PanelOwner, TaxRate, TaxSettings } from "@/features/settings/setting-reads";
import { type TaxRateDraft, type TaxRatePayload, type TaxSettingsDraft, type TaxSettingsPayload, taxFailureCopy } from "./tax-rules";

export type TaxFormProps = PanelOwner<"tax"> & {
  /** As read last. */
  settings: TaxSettings;
  onBusyChange: (busy: boolean) => void;
  onSaved: (message: string) => void;
};

/**
 * Shared by both hooks, so the same kind of failure reads the same for settings and rates.
 */
const refused = (error: unknown) => taxFailureCopy(readFailure(error).kind);

/** `version` is that of the settings with which the form began. */
export function useTaxSettingsSave({ settings, amend, onBusyChange, onSaved, ...owner }: TaxFormProps, draft: TaxSettingsDraft, version: number) {
  const { busy, status, run } = useToldSave({
    title: "Tax and currency settings",
    facts: settings,
    draft,
    typed: [draft.taxRegistrationNumber, draft.reason].filter(Boolean).join("\n"),
    onBusyChange,
    onSaved,
  });
  // Takes the validated fields, not the draft: texts are trimmed by then and an empty registration
  // number is null.
  const save = (fields: TaxSettingsPayload) =>
    run(() =>
      sendAttempt({
        ...owner,
        command: "tax-settings",
        entity: `${JSON.stringify(fields)}:${version}`,
        // `expectedVersion` names the settings the edit was based on, so a change made by someone
        // else in between can be told from this one.
        build: (requestKey) => ({ ...fields, expectedVersion: version, requestKey }),
        send: (api, payload) => api.taxSettings.update(payload),
        saved: () => "Tax settings saved.",
        refused,
        // The answer carries the settings as a whole, so they replace the held ones instead of
        // being merged into them.
        amend: (answer) => amend(() => answer.settings),
        isThere: (newest: TaxSettings) => hasValues(newest, fields),
      }),
    );
  return { busy, status, save };
}

export type TaxRateFormProps = TaxFormProps & {
  /** The rate as it was when its form was opened; null for a new one, which starts at version 0. */
  rate: TaxRate | null;
};

export function useTaxRateSave({ rate, settings, amend, onBusyChange, onSaved, ...owner }: TaxRateFormProps, draft: TaxRateDraft) {
  const { busy, status, run } = useToldSave({
    title: rate ? "Change tax rate" : "New tax rate",
    about: draft.name,
    facts: settings,
    draft,
    typed: [`${draft.ratePercent}%`, draft.reason].filter(Boolean).join("\n"),
    onBusyChange,
    onSaved,
  });
  // A new rate has no id and goes out as version 0. Both values also enter `entity`, which sets a
  // new rate apart from a change to an existing one.
  const { id, version } = rate ?? { id: null, version: 0 };
  const save = (fields: TaxRatePayload) =>
    run(() =>
      sendAttempt({
        ...owner,
        command: rate ? "tax-rate-update" : "tax-rate-create",
        entity: `${JSON.stringify(fields)}:${id ?? "new"}:${version}`,
        prefix: "tax-rate",
        // One call serves both cases: a null `rateId` goes with a new rate, an id with a change.
        build: (requestKey) => ({ ...fields, rateId: id, expectedVersion: version, requestKey }),
        send: (api, payload) => api.taxSettings.upsertRate(payload),
        saved: () => (rate ? "Tax rate saved." : "Tax rate added."),
        refused,
        amend: (answer) => amend(() => answer.settings),
        // Gives the number of matching rates. One still at the version the edit began from doesn't
        // count, even with equal values: when version 3 is edited, only another version can be the
        // result. A changed rate must also match by id; a new one, whose id isn't known yet, is
        // found by its fields alone.
        isThere: ({ rates }: TaxSettings) =>
          rates.filter((newest) => newest.version !== version && hasValues(newest, rate ? { id, ...fields } : fields)).length,
      }),
    );
  return { busy, status, save };
}
