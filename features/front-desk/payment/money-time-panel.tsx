import { type Ref, useRef, useState } from "react";
import { type HostInstance, StyleSheet, type TextInputInstance, View } from "react-native";
import { Field } from "@/ui/forms/field";
import { LargeTextProbe } from "@/ui/text/large-text-probe";
import { spacingTokens } from "@/ui/theme/tokens";
import { ReportPanel } from "./report-panel";
import type { DraftFields } from "./use-report-draft";

type MoneyTimePanelProps = {
  fields: Pick<DraftFields, "dateText" | "timeText">;
  timezone: string;
  error: string | undefined;
  disabled: boolean;
  onChange: (field: "dateText" | "timeText", text: string) => void;
  /** Enter in the last field. */
  onDone: () => void;
  ref: Ref<HostInstance>;
};

export function MoneyTimePanel({ fields, timezone, error, disabled, onChange, onDone, ref }: MoneyTimePanelProps) {
  const timeInput = useRef<TextInputInstance>(null);
  const [isLargeText, setIsLargeText] = useState(false);
  const place = isLargeText ? styles.line : styles.half;
  const shared = {
    keyboardType: "numbers-and-punctuation",
    returnKeyType: "next",
    submitBehavior: "submit",
    invalid: Boolean(error),
    editable: !disabled,
    autoComplete: "off",
  } as const;
  return (
    <ReportPanel ref={ref} title="When the money was sent (optional)" note={`Gym time (${timezone}).`} error={error}>
      <LargeTextProbe onChange={setIsLargeText} />
      <View style={styles.sideBySide}>
        <View style={place}>
          <Field
            {...shared}
            spokenLabel="Date the money was sent, optional"
            label="Date (YYYY-MM-DD)"
            placeholder="2026-11-19"
            value={fields.dateText}
            onChangeText={(text) => onChange("dateText", text)}
            onSubmitEditing={() => timeInput.current?.focus()}
          />
        </View>
        <View style={place}>
          <Field
            {...shared}
            ref={timeInput}
            spokenLabel="Time the money was sent, optional"
            label="Time (HH:MM)"
            placeholder="14:30"
            value={fields.timeText}
            onChangeText={(text) => onChange("timeText", text)}
            onSubmitEditing={onDone}
          />
        </View>
      </View>
    </ReportPanel>
  );
}

const styles = StyleSheet.create({
  sideBySide: { flexDirection: "row", flexWrap: "wrap", gap: spacingTokens.sm },
  half: { flexGrow: 1, flexBasis: 132 },
  line: { width: "100%" },
});
