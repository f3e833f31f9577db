import { StyleSheet, View } from "react-native";
import { spacingTokens } from "@/ui/theme/tokens";
import { ChipScroller } from "./chip-rows";
import { OptionChip } from "./option-chip";

type ChoicesProps<Value extends string> = {
  /** What is chosen, for screen readers. */
  name: string;
  options: readonly { value: Value; label: string; disabled?: boolean }[];
  selected: Value | null | undefined;
  disabled?: boolean;
  /** For many choices: one line that scrolls. */
  sideways?: boolean;
  onSelect: (value: Value) => void;
};

/** One out of a few: all choices at once, on as many lines as they need. */
export function Choices<Value extends string>({ name, options, selected, disabled = false, sideways = false, onSelect }: ChoicesProps<Value>) {
  if (options.length === 0) return null;
  if (sideways) {
    return (
      <ChipScroller label={name} disabled={disabled}>
        {options.map(({ value, label, disabled: isOff }) => (
          <OptionChip key={value} label={label} selected={value === selected} disabled={disabled || isOff} onPress={() => onSelect(value)} />
        ))}
      </ChipScroller>
    );
  }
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
  choices: { maxWidth: "100%", flexDirection: "row", flexWrap: "wrap", gap: spacingTokens.sm },
  // A long name takes several lines.
  choice: { maxWidth: "100%" },
});
