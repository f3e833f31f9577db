/*
 * Draws an outlined button whose border and label take the theme's danger colour. It keeps no
 * state of its own: the caller decides when it is disabled.
 */
import { StyleSheet } from "react-native";
import { ThemedText } from "@/ui/text/themed-text";
import { FocusPressable } from "@/ui/theme/focus-ring";
import { useThemeColors } from "@/ui/theme/theme";
import { radiusTokens, spacingTokens } from "@/ui/theme/tokens";

type DangerButtonProps = { label: string; onPress: () => void; disabled?: boolean };

export function DangerButton({ label, onPress, disabled = false }: DangerButtonProps) {
  const colors = useThemeColors();
  // Disabled outranks pressed: the opacity is 0.4 when disabled, 0.75 while an enabled button is
  // held down and 1 otherwise.
  return (
    <FocusPressable
      role="button"
      aria-label={label}
      aria-disabled={disabled}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [styles.button, { borderColor: colors.danger, opacity: disabled ? 0.4 : pressed ? 0.75 : 1 }]}
    >
      <ThemedText kind="label" strong tone="danger" style={styles.label}>
        {label}
      </ThemedText>
    </FocusPressable>
  );
}

/**
 * The height is a minimum, so a label that wraps makes the button taller instead of being cut off.
 */
const styles = StyleSheet.create({
  button: {
    minHeight: 44,
    alignItems: "center",
    justifyContent: "center",
    borderWidth: 1,
    borderRadius: radiusTokens.sm,
    paddingHorizontal: spacingTokens.lg,
    paddingVertical: spacingTokens.xs,
  },
  label: { textAlign: "center" },
});
