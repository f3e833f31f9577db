import { Pressable, StyleSheet, Text } from "react-native";
import { pressOnSpace } from "@/platform/page/space-key";
import { pressAtOnce, ringOutside, useFocusRing } from "@/ui/theme/focus-ring";
import { fontFamilies, typographyTokens, useThemeColors } from "@/ui/theme/theme";
import { radiusTokens, spacingTokens } from "@/ui/theme/tokens";

type OptionChipProps = {
  label: string;
  selected: boolean;
  onPress: () => void;
  disabled?: boolean;
  /** "checkbox" for a toggle of its own. */
  role?: "radio" | "checkbox";
};

/** One choice among several, or a single toggle. The screen changes `selected`; the chip never does so itself. */
export function OptionChip({ label, selected, onPress, disabled = false, role = "radio" }: OptionChipProps) {
  const colors = useThemeColors();
  const { focusProps, focusStyle } = useFocusRing();
  return (
    <Pressable
      role={role}
      aria-label={label}
      aria-checked={selected}
      aria-disabled={disabled}
      disabled={disabled}
      onPress={onPress}
      {...pressOnSpace(disabled ? undefined : onPress)}
      {...pressAtOnce}
      {...focusProps}
      style={({ pressed }) => [
        styles.chip,
        selected ? { backgroundColor: colors.primary, borderColor: colors.primary } : { backgroundColor: colors.panel, borderColor: colors.line },
        { opacity: disabled ? 0.55 : pressed ? 0.75 : 1 },
        focusStyle,
        focusStyle && selected && ringOutside,
      ]}
    >
      <Text style={[styles.label, { color: selected ? colors.onPrimary : colors.text }]}>{label}</Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  chip: {
    minWidth: 44,
    minHeight: 44,
    alignItems: "center",
    justifyContent: "center",
    borderRadius: radiusTokens.sm,
    borderWidth: 1,
    paddingHorizontal: spacingTokens.md,
    paddingVertical: spacingTokens.xs,
  },
  label: { maxWidth: "100%", fontFamily: fontFamilies.medium, fontSize: typographyTokens.sizes.label },
});
