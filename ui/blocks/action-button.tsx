/*
 * Draws a labelled button in one of three looks and passes a press on to the caller. The theme's
 * colours are read at each render and laid over a fixed style sheet, while the press goes through
 * `useAfterTyping` before it reaches `onPress`.
 */
import { StyleSheet, Text } from "react-native";
import { useAfterTyping } from "@/platform/page/after-typing";
import { ringOutside } from "@/ui/theme/focus-ring";
import { Pressable } from "@/ui/theme/pressable";
import { fontFamilies, typographyTokens, useThemeColors } from "@/ui/theme/theme";
import { radiusTokens, spacingTokens } from "@/ui/theme/tokens";

type ActionButtonProps = {
  label: string;
  /** Says to a screen reader what the label leaves to the eye. */
  spokenLabel?: string;
  onPress: () => void;
  disabled?: boolean;
  variant?: "primary" | "quiet" | "danger";
};

export function ActionButton({ label, spokenLabel = label, onPress, disabled = false, variant = "primary" }: ActionButtonProps) {
  const colors = useThemeColors();
  const press = useAfterTyping(() => {
    // `Pressable` gets `disabled` too; this second check means that a call which still arrives
    // here does nothing.
    if (!disabled) onPress();
  });
  const filled = variant === "primary";
  // Border and label share this colour when the button is not filled: "danger" gives
  // `colors.danger`, "quiet" gives `colors.accent`. For "primary" it is worked out but not used.
  const outline = variant === "danger" ? colors.danger : colors.accent;
  return (
    <Pressable
      role="button"
      aria-label={spokenLabel}
      disabled={disabled}
      onPress={press}
      style={({ pressed }) => [
        styles.button,
        filled ? { backgroundColor: colors.primary, borderColor: colors.primary } : { borderColor: outline },
        { opacity: disabled ? 0.4 : pressed ? 0.75 : 1 },
        filled && ringOutside,
      ]}
    >
      <Text style={[styles.label, { color: filled ? colors.onPrimary : outline }]}>{label}</Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  button: {
    minHeight: 44,
    alignItems: "center",
    justifyContent: "center",
    borderRadius: radiusTokens.sm,
    borderWidth: 1,
    paddingHorizontal: spacingTokens.lg,
    paddingVertical: spacingTokens.xs,
  },
  label: { fontFamily: fontFamilies.semibold, fontSize: typographyTokens.sizes.label, textAlign: "center" },
});
