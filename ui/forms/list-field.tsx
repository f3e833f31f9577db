/*
 * Shows the current text on a quiet button that opens a sheet of options. The chosen text belongs
 * to the caller: it leaves through `onSelect` and shows once it comes back as `value`.
 */
import { useState } from "react";
import { StyleSheet, View } from "react-native";
import { ActionButton } from "@/ui/blocks/action-button";
import { StatusLine } from "@/ui/blocks/status-line";
import { spacingTokens } from "@/ui/theme/tokens";
import { FieldLabel } from "./field-label";
import { OptionSheet } from "./option-sheet";

type ListFieldProps = {
  label: string;
  /** Of the sheet with the options. */
  title: string;
  options: readonly string[];
  /**
   * May be absent from `options`: the button still shows it, and no row in the sheet is marked as
   * chosen.
   */
  value: string;
  error?: string;
  disabled: boolean;
  onSelect: (option: string) => void;
};

/** A field whose text comes from a fixed list. */
export function ListField({ label, title, options, value, error, disabled, onSelect }: ListFieldProps) {
  // `OptionSheet` calls `onClose` right after `onSelect`, so a choice needs no closing here.
  const [open, setOpen] = useState(false);
  return (
    <View style={styles.field}>
      <FieldLabel text={label} ground="background" />
      <ActionButton variant="quiet" label={value} disabled={disabled} onPress={() => setOpen(true)} />
      <StatusLine tone="danger" message={error} />
      <OptionSheet visible={open} title={title} options={options} selected={value} onSelect={onSelect} onClose={() => setOpen(false)} />
    </View>
  );
}

const styles = StyleSheet.create({ field: { gap: spacingTokens.xs } });
