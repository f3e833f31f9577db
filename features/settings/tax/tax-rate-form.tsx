/*
 * Edits one tax rate, new or existing, as a draft of what was typed. Each change is merged into
 * the draft, which is validated again on every render. The result goes to the surrounding form
 * together with the save's state, and its messages stand under the fields. While a save runs the
 * fields are locked, so the draft can't drift from what was sent.
 */
import { useState } from "react";
import { taxRateLimit } from "@/contracts/payments/tax-setting-fields";
import { SettingForm } from "@/features/settings/setting-form";
import { CheckRow } from "@/ui/forms/check-row";
import { Field } from "@/ui/forms/field";
import { Note } from "@/ui/text/note";
import { emptyTaxRateDraft, type TaxRateDraft, taxRateDraftFrom, validateTaxRateDraft } from "./tax-rules";
import { type TaxRateFormProps, useTaxRateSave } from "./use-tax-saves";

export function TaxRateForm(props: TaxRateFormProps) {
  const { rate, settings } = props;
  // The initialiser runs on the first render only, so the starting draft stays the same object
  // even if a newer `rate` comes in through the props. A new rate starts with today's date and
  // disabled.
  const [begun] = useState(() => (rate ? taxRateDraftFrom(rate) : emptyTaxRateDraft(todayIso())));
  const [draft, setDraft] = useState(begun);
  // Merges into the latest held draft, not the one of this render, so two changes made before the
  // next render both count.
  const change = (fields: Partial<TaxRateDraft>) => setDraft((held) => ({ ...held, ...fields }));
  const check = validateTaxRateDraft(draft);
  // Compared by identity: `change` builds a new object each time, so the first edit brings out the
  // messages, even if the text is then typed back. Until that edit an empty form shows no field
  // errors, though `check` already fails.
  const errors = check.ok || draft === begun ? {} : check.errors;
  const saving = useTaxRateSave(props, draft);
  const { busy } = saving;
  return (
    <>
      <SettingForm label={rate ? "Save tax rate" : "Add tax rate"} reason={draft.reason} onReason={(reason) => change({ reason })} check={check} {...saving}>
        <Field
          label="Rate name"
          value={draft.name}
          onChangeText={(name) => change({ name })}
          editable={!busy}
          autoCapitalize="words"
          placeholder="e.g. GST 18"
          error={errors.name}
        />
        <Field
          label="Rate percent"
          value={draft.ratePercent}
          onChangeText={(ratePercent) => change({ ratePercent })}
          editable={!busy}
          keyboardType="decimal-pad"
          hint="Percent, at most two decimals: 18 or 18.5."
          error={errors.ratePercent}
        />
        <Field
          label="Effective from"
          value={draft.effectiveFrom}
          onChangeText={(effectiveFrom) => change({ effectiveFrom })}
          editable={!busy}
          dateForm="YYYY-MM-DD"
          hint="YYYY-MM-DD, between 2000-01-01 and 2100-12-31."
          error={errors.effectiveFrom}
        />
        <CheckRow
          label="Enabled"
          detail="Only enabled rates can be applied to a new invoice."
          checked={draft.enabled}
          disabled={busy}
          onPress={() => change({ enabled: !draft.enabled })}
        />
      </SettingForm>
      <Note kind="caption" text={`${settings.rates.length} of ${taxRateLimit} rate slots used.`} />
    </>
  );
}

/** In UTC, not in the gym's zone. */
function todayIso(): string {
  // Keeps the date part: "2031-03-01T09:00:00.000Z" becomes "2031-03-01". At 02:00 on 1 March in a
  // zone five hours ahead of UTC this still gives the last day of February.
  return new Date().toISOString().slice(0, 10);
}
