import { memo, type ReactNode, useDeferredValue } from "react";
import { StyleSheet, View } from "react-native";
import { WrapRow } from "@/ui/blocks/wrap-row";
import { Note } from "@/ui/text/note";
import { spacingTokens } from "@/ui/theme/tokens";
import { ChipScroller } from "./chip-rows";
import { type FieldGround, FieldLabel } from "./field-label";
import { OptionChip } from "./option-chip";

type ChoicesProps<Value extends string> = {
  /** What is chosen, for screen readers. */
  name: string;
  /** Shows the name above, as a field on this ground does. */
  ground?: FieldGround;
  options: readonly { value: Value; label: string; disabled?: boolean }[];
  selected: Value | null | undefined;
  disabled?: boolean;
  /** For many choices: one line that scrolls. */
  sideways?: boolean;
  /** Said in place of the choices while there are none; without it the group is not there then. */
  empty?: string;
  onSelect: (value: Value) => void;
};

/** More than fill a screen. */
const FIRST_CHOICES = 30;

/** One out of a few: all choices at once, on as many lines as they need. Hundreds follow the first without holding up the sheet that opens. */
export function Choices<Value extends string>({ name, ground, options, selected, disabled = false, sideways = false, empty, onSelect }: ChoicesProps<Value>) {
  const following = useDeferredValue(options, options.slice(0, FIRST_CHOICES));
  const named = (group: ReactNode) =>
    ground ? (
      <View style={styles.labelled}>
        <FieldLabel text={name} ground={ground} />
        {group}
      </View>
    ) : (
      group
    );
  if (options.length === 0) return empty ? named(<Note text={empty} />) : null;
  const chips = (options.length > FIRST_CHOICES ? following : options).map((option) => (
    <Choice
      key={option.value}
      value={option.value}
      label={option.label}
      selected={option.value === selected}
      disabled={disabled || option.disabled}
      onSelect={onSelect as (value: string) => void}
    />
  ));
  return named(
    sideways ? (
      <ChipScroller label={name} disabled={disabled}>
        {chips}
      </ChipScroller>
    ) : (
      <WrapRow role="radiogroup" aria-label={name}>
        {chips}
      </WrapRow>
    ),
  );
}

type ChoiceProps = { value: string; label: string; selected: boolean; disabled?: boolean; onSelect: (value: string) => void };

/** Drawn again only when it changes itself: a tap among hundreds answers at once. */
const Choice = memo(function Choice({ value, onSelect, ...chip }: ChoiceProps) {
  return (
    <View style={styles.choice}>
      <OptionChip {...chip} onPress={() => onSelect(value)} />
    </View>
  );
});

const styles = StyleSheet.create({
  labelled: { gap: spacingTokens.xs },
  // A long name takes several lines.
  choice: { maxWidth: "100%" },
});
