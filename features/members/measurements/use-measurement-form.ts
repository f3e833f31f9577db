/*
 * Holds what is typed into the measurement form and takes it from text to a stored entry. Only a
 * form that parses reaches the save, which creates a measurement or corrects the given one, puts
 * the server's answer into the open record and then calls onSaved. A failed write comes back as a
 * problem together with the values, and the form keeps its text.
 */
import { use, useState } from "react";
import { gymApi } from "@/api/gym-api";
import { readFailure } from "@/api/read-failure";
import { whenRead } from "@/api/saves";
import {
  emptyMeasurementForm,
  formFromEntry,
  type MeasurementFormErrors,
  type MeasurementFormText,
  type ParsedMeasurement,
  parseMeasurementForm,
} from "@/contracts/members/measurement-form";
import { tellSaved } from "@/data/saves/tell-saved";
import { useRequestKey } from "@/data/saves/use-request-key";
import { useSave } from "@/data/saves/use-save";
import { ambiguousSaveCopy, classifyWriteFailure } from "@/data/saves/write-attempts";
import { compareTexts } from "@/features/members/member-labels";
import type { MemberMeasurement } from "@/features/members/record/member-record";
import { OpenRecord } from "@/features/members/record/open-record";
import { measurementFailureText } from "./measurement-failure";
import { revisionValues } from "./measurement-words";

export type MeasurementFormFacts = {
  businessId: string;
  memberId: string;
  /** The entry to correct, as it was when the form opened; null for a new measurement. */
  entry: MemberMeasurement | null;
  onSaved: () => void;
};

/** While nobody can tell whether the values were saved, they go out again under the same key, so that they are stored once. */
export function useMeasurementForm({ businessId, memberId, entry, onSaved }: MeasurementFormFacts) {
  // Read on the first render only: a later entry does not replace what was typed, so another entry
  // needs a newly mounted form.
  const [form, setForm] = useState<MeasurementFormText>(() => (entry ? formFromEntry(entry) : emptyMeasurementForm));
  const [errors, setErrors] = useState<MeasurementFormErrors>({});
  const { memberName, amend } = use(OpenRecord);
  const { busy, problem, save } = useSave({ title: "Measurement", about: memberName });
  const { keyFor, settled } = useRequestKey("measurement");

  const change = (field: keyof MeasurementFormText, text: string) => {
    setForm((typed) => ({ ...typed, [field]: text }));
    // Only the edited field loses its error; the others stay until the next submit.
    setErrors(({ [field]: _, ...others }) => others);
  };

  const send = async ({ measuredOn, ...values }: ParsedMeasurement) => {
    const { bodyMeasurements } = gymApi(businessId);
    const requestKey = keyFor({ measuredOn, ...values });
    // A new measurement may come without a day, and the field is then left out of the request
    // altogether.
    if (!entry) return bodyMeasurements.create({ memberId, ...(measuredOn && { measuredOn }), ...values, requestKey });
    // Names the revision the correction was typed against, not whichever is the newest by now.
    const fence = { measurementId: entry.id, expectedRevisionNo: entry.revisionNo };
    return bodyMeasurements.correct({ memberId, ...fence, measuredOn: measuredOn ?? entry.measuredOn, ...values, requestKey });
  };

  const submit = () => {
    const parsed = parseMeasurementForm(form, { requireDate: entry !== null });
    setErrors(parsed.ok ? {} : parsed.errors);
    if (!parsed.ok) return;
    save(async () => {
      try {
        const { measurement } = await send(parsed.value);
        // A list that could not be read stays null; with just this entry in it, it would pass for
        // the whole history.
        amend((record) => ({ ...record, measurements: record.measurements && withMeasurement(record.measurements, measurement) }));
      } catch (error) {
        const isUnclear = classifyWriteFailure(error) === "ambiguous";
        if (!isUnclear) settled();
        // The session may have ended with the answer: its sentence would go with the form.
        await whenRead();
        // Blank parts are dropped, so a form without a note leaves no empty line.
        const typed = [form.measuredOn, revisionValues(parsed.value), form.note].filter(Boolean).join("\n");
        return { message: isUnclear ? ambiguousSaveCopy : measurementFailureText(error), kind: readFailure(error).kind, typed };
      }
      // These steps stand outside the try: an error in them is not worded as a failed write.
      settled();
      await tellSaved();
      onSaved();
      return null;
    });
  };
  return { form, errors, problem, busy, change, submit };
}

/** The newest day comes first, and of one day what was recorded last. */
function withMeasurement(held: readonly MemberMeasurement[], saved: MemberMeasurement): readonly MemberMeasurement[] {
  // A correction takes the place of its older state instead of standing beside it. One moved from
  // 5 March to 1 March then sorts below an entry of 3 March.
  const others = held.filter(({ id }) => id !== saved.id);
  return [saved, ...others].sort((a, b) => compareTexts(b.measuredOn, a.measuredOn) || compareTexts(b.firstRecordedAt, a.firstRecordedAt));
}
