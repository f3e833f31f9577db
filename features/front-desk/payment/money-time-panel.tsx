/*
 * Asks for the optional date and time at which the money was sent, as plain text in the gym's
 * timezone. It neither parses nor checks them: each edit goes up with its field's name, and the
 * error comes back from the parent.
 */
import type { Ref } from "react";
import type { HostInstance, TextInputInstance } from "react-native";
import { DateTimeFields } from "@/ui/forms/date-time-fields";
import { ReportPanel } from "./report-panel";
import type { DraftFields } from "./use-report-draft";

type MoneyTimePanelProps = {
  fields: Pick<DraftFields, "dateText" | "timeText">;
  timezone: string;
  error: string | undefined;
  disabled: boolean;
  /**
   * One callback serves both inputs, so the form can pass its draft's `change` as it is.
   */
  onChange: (field: "dateText" | "timeText", text: string) => void;
  /** Enter in the last field. */
  onDone: () => void;
  ref: Ref<HostInstance>;
  /** Of the date. */
  inputRef: Ref<TextInputInstance>;
};

export function MoneyTimePanel({ fields, timezone, error, disabled, onChange, onDone, ref, inputRef }: MoneyTimePanelProps) {
  // The error is used twice: as text on the panel and as a flag on the inputs.
  return (
    <ReportPanel ref={ref} title="When the money was sent (optional)" note={`Gym time (${timezone}).`} error={error}>
      <DateTimeFields
        date={{ ref: inputRef, spokenLabel: "Date the money was sent, optional", value: fields.dateText, onChangeText: (text) => onChange("dateText", text) }}
        time={{ spokenLabel: "Time the money was sent, optional", value: fields.timeText, onChangeText: (text) => onChange("timeText", text) }}
        invalid={Boolean(error)}
        disabled={disabled}
        onDone={onDone}
      />
    </ReportPanel>
  );
}
