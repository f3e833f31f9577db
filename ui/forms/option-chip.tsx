import { use } from "react";
import { StyleSheet, Text, View } from "react-native";
import { ringOutside } from "@/ui/theme/focus-ring";
import { Icon } from "@/ui/theme/icon";
import { Pressable } from "@/ui/theme/pressable";
import { fontFamilies, typographyTokens, useThemeColors } from "@/ui/theme/theme";
import { radiusTokens, spacingTokens } from "@/ui/theme/tokens";
import { useSeenOnceChosen } from "./chip-rows";
import { EntryListener } from "./entry-listener";

type OptionChipProps = {
  label: string;
  selected: boolean;
  onPress: () => void;
  disabled?: boolean;
  /** "checkbox" for a toggle of its own. */
  role?: "radio" | "checkbox";
  /** Starts something new, unlike the choices beside it. */
  adds?: boolean;
  /** A longer label that may come, for which there is room from the start: the chips beside it keep their places. */
  labelToCome?: string;
};

/** One choice among several, or a single toggle. The screen changes `selected`; the chip never does so itself. */
export function OptionChip({ label, selected, onPress, disabled = false, role = "radio", adds = false, labelToCome }: OptionChipProps) {
  const colors = useThemeColors();
  const chip = useSeenOnceChosen(selected);
  const heard = use(EntryListener);
  const press = () => {
    onPress();
    heard?.();
  };
  const color = selected ? colors.onPrimary : adds ? colors.accent : colors.text;
  return (
    <Pressable
      ref={chip}
      role={role}
      aria-label={label}
      aria-checked={selected}
      disabled={disabled}
      onPress={press}
      style={({ pressed }) => [
        styles.chip,
        adds && styles.adding,
        selected ? { backgroundColor: colors.primary, borderColor: colors.primary } : { backgroundColor: colors.panel, borderColor: colors.line },
        { opacity: disabled ? 0.55 : pressed ? 0.75 : 1 },
        selected && ringOutside,
      ]}
    >
      {adds ? <Icon name="add" size={14} color={color} /> : null}
      <View style={styles.words}>
        {labelToCome ? (
          <Text aria-hidden style={[styles.label, styles.unseen]}>
            {labelToCome}
          </Text>
        ) : null}
        <Text style={[styles.label, { color }]}>{label}</Text>
      </View>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  chip: {
    minWidth: 44,
    minHeight: 44,
    flexDirection: "row",
    gap: 2,
    alignItems: "center",
    justifyContent: "center",
    borderRadius: radiusTokens.sm,
    borderWidth: 1,
    paddingHorizontal: spacingTokens.md,
    paddingVertical: spacingTokens.xs,
  },
  // The sign takes the room beside the label.
  adding: { paddingHorizontal: spacingTokens.sm },
  words: { flexShrink: 1 },
  unseen: { height: 0, opacity: 0 },
  label: { textAlign: "center", fontFamily: fontFamilies.medium, fontSize: typographyTokens.sizes.label },
});
