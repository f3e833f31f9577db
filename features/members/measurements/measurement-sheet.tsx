/*
 * Shows the form that records or corrects a measurement, in a sheet of its own. The form hook
 * holds the values, errors and outcome; the components here draw them and hand every change back
 * as plain text. `entry` decides which of the two it is: null records a new measurement. A
 * finished save and Cancel both end in `onClose`.
 */
import { measurementNoteMaxLength } from "@/contracts/members/measurement-limits";
import { ActionButton } from "@/ui/blocks/action-button";
import { PinnedBar } from "@/ui/blocks/pinned-bar";
import { StatusLine } from "@/ui/blocks/status-line";
import { Field } from "@/ui/forms/field";
import { FormSheet } from "@/ui/forms/form-sheet";
import { formatDayShort } from "@/ui/text/display-dates";
import { type MeasurementFormFacts, useMeasurementForm } from "./use-measurement-form";

/** Records a measurement, or corrects one. */
export function MeasurementSheet({ onClose, ...form }: Omit<MeasurementFormFacts, "onSaved"> & { onClose: () => void }) {
  // Takes the date from the entry, not from the field, so the title stays the same while staff
  // type another date.
  const title = form.entry ? `Correct the ${formatDayShort(form.entry.measuredOn)} entry` : "Record a measurement";
  // The sheet is visible for as long as it is mounted. `MeasurementsBody` opens and closes it by
  // mounting and unmounting it, so a form that was closed does not come back with its old text.
  return (
    <FormSheet visible title={title} closeLabel="Cancel" onClose={onClose}>
      <MeasurementForm {...form} onSaved={onClose} />
    </FormSheet>
  );
}

/**
 * In the order of the screen. `as const` keeps each key a literal, so that `form[key]`,
 * `errors[key]` and `change(key, text)` are checked against the fields of the form.
 */
const METRIC_FIELDS = [
  { key: "weightKg", label: "Weight (kg, required)", placeholder: "e.g. 72.5" },
  { key: "waistCm", label: "Waist (cm, optional)", placeholder: "e.g. 84" },
  { key: "chestCm", label: "Chest (cm, optional)", placeholder: "e.g. 96" },
  { key: "armCm", label: "Arm (cm, optional)", placeholder: "e.g. 32" },
  { key: "bodyFatPct", label: "Body fat (%, optional)", placeholder: "e.g. 18" },
] as const;

function MeasurementForm(facts: MeasurementFormFacts) {
  // While `busy`, the fields cannot be edited and the button is off, so the form keeps showing
  // what was sent and a second press sends nothing.
  const { form, errors, problem, busy, change, submit } = useMeasurementForm(facts);
  return (
    <>
      <Field
        label={facts.entry ? "Date measured (YYYY-MM-DD)" : "Date (optional, YYYY-MM-DD)"}
        placeholder="Leave blank for today"
        dateForm="YYYY-MM-DD"
        value={form.measuredOn}
        error={errors.measuredOn}
        editable={!busy}
        onChangeText={(text) => change("measuredOn", text)}
      />
      {METRIC_FIELDS.map(({ key, label, placeholder }) => (
        <Field
          key={key}
          label={label}
          placeholder={placeholder}
          keyboardType="decimal-pad"
          value={form[key]}
          error={errors[key]}
          editable={!busy}
          onChangeText={(text) => change(key, text)}
        />
      ))}
      <Field
        label="Note (optional)"
        placeholder="Up to 200 characters"
        maxLength={measurementNoteMaxLength}
        value={form.note}
        error={errors.note}
        editable={!busy}
        onChangeText={(text) => change("note", text)}
      />
      <PinnedBar>
        <StatusLine tone="danger" message={problem} />
        <ActionButton label={busy ? "Saving…" : facts.entry ? "Save correction" : "Save measurement"} disabled={busy} onPress={submit} />
      </PinnedBar>
    </>
  );
}
