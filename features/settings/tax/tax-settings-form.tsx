/*
 * Edits the currency, the registration and the tax switch in one draft that is saved as a whole.
 * The settings the form began with serve three ends: they fill the draft, they are what it is
 * compared with, and their version goes along with the save. Each change is merged into the draft
 * and checked again on the next render, and the fields are locked while a save runs.
 */
import { useState } from "react";
import { SettingForm } from "@/features/settings/setting-form";
import { CheckRow } from "@/ui/forms/check-row";
import { Choices } from "@/ui/forms/choices";
import { Field } from "@/ui/forms/field";
import { ListField } from "@/ui/forms/list-field";
import { useHeld } from "@/ui/forms/use-held";
import {
  currencyOptions,
  type TaxSettingsDraft,
  taxRegistrationNumberMaxLength,
  taxRegistrationStatuses,
  taxRegistrationStatusLabels,
  taxSettingsDraftFrom,
  validateTaxSettingsDraft,
} from "./tax-rules";
import { type TaxFormProps, useTaxSettingsSave } from "./use-tax-saves";

/**
 * Built once for all renders, in the order in which the statuses are listed.
 */
const STATUSES = taxRegistrationStatuses.map((status) => ({ value: status, label: taxRegistrationStatusLabels[status] }));

export function TaxSettingsForm(props: TaxFormProps) {
  // Draft, comparison and version must come from this one value. If the version were taken from
  // newer props, an old draft would be sent as if it had been based on the newer settings.
  const began = useHeld(props.settings, true);
  // The draft is made on the first render only; later renders keep what was typed.
  const [draft, setDraft] = useState(() => taxSettingsDraftFrom(began));
  const change = (fields: Partial<TaxSettingsDraft>) => setDraft((held) => ({ ...held, ...fields }));
  // A draft nobody has touched equals the settings and so fails with the request to change
  // something. The number's own error is shown from the first render on, without waiting for an
  // edit as the rate form does.
  const check = validateTaxSettingsDraft(draft, began);
  // The whole props go in: the hook takes out the settings and the callbacks and passes the rest
  // on with the request.
  const saving = useTaxSettingsSave(props, draft, began.version);
  const { busy } = saving;
  return (
    <SettingForm label="Save settings" reason={draft.reason} onReason={(reason) => change({ reason })} check={check} {...saving}>
      <ListField
        label="Base currency"
        title="Base currency"
        options={currencyOptions}
        value={draft.baseCurrency}
        disabled={busy}
        onSelect={(baseCurrency) => change({ baseCurrency })}
      />
      <Choices
        ground="background"
        name="Registration status"
        options={STATUSES}
        selected={draft.taxRegistrationStatus}
        disabled={busy}
        onSelect={(taxRegistrationStatus) => change({ taxRegistrationStatus })}
      />
      <Field
        label="Registration number"
        value={draft.taxRegistrationNumber}
        onChangeText={(taxRegistrationNumber) => change({ taxRegistrationNumber })}
        editable={!busy}
        autoCapitalize="characters"
        hint={`Up to ${taxRegistrationNumberMaxLength} letters or digits, for example a GSTIN.`}
        error={check.ok ? null : check.errors.taxRegistrationNumber}
      />
      <CheckRow
        label="Collect tax"
        detail="Shows the tax rate on new invoices; no statutory document is issued."
        checked={draft.taxEnabled}
        disabled={busy}
        onPress={() => change({ taxEnabled: !draft.taxEnabled })}
      />
    </SettingForm>
  );
}
