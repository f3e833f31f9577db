import type { ReactNode, Ref } from "react";
import { type HostInstance, StyleSheet, View } from "react-native";
import { Panel } from "@/ui/blocks/panel";
import { StatusLine } from "@/ui/blocks/status-line";
import { OptionChip } from "@/ui/forms/option-chip";
import { ThemedText } from "@/ui/text/themed-text";
import { spacingTokens } from "@/ui/theme/tokens";

type ReportPanelProps = {
  title: string;
  note?: string | null;
  error?: string;
  children: ReactNode;
  ref?: Ref<HostInstance>;
};

/** One question of the form: its controls, a note on them, and what is wrong with the answer. */
export function ReportPanel({ title, note, error, children, ref }: ReportPanelProps) {
  return (
    <View ref={ref}>
      <Panel title={title}>
        {children}
        {note ? (
          <ThemedText kind="caption" tone="muted">
            {note}
          </ThemedText>
        ) : null}
        <StatusLine message={error} tone="danger" />
      </Panel>
    </View>
  );
}

type ChoicesProps = {
  /** What is chosen, for screen readers. */
  name: string;
  options: readonly { value: string; label: string; disabled?: boolean }[];
  selected: string | undefined;
  disabled: boolean;
  onSelect: (value: string) => void;
};

/** All choices at once, on as many lines as they need. */
export function Choices({ name, options, selected, disabled, onSelect }: ChoicesProps) {
  if (options.length === 0) return null;
  return (
    <View role="radiogroup" aria-label={name} style={styles.choices}>
      {options.map((option) => (
        <View key={option.value} style={styles.choice}>
          <OptionChip label={option.label} selected={option.value === selected} disabled={disabled || option.disabled} onPress={() => onSelect(option.value)} />
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  choices: { flexDirection: "row", flexWrap: "wrap", gap: spacingTokens.sm },
  // A long name takes several lines.
  choice: { maxWidth: "100%" },
});
