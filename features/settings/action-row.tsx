/*
 * Draws a pressable row with a label and a trailing chevron, in the danger tone when asked for and
 * in the accent tone otherwise.
 */
import { StyleSheet } from "react-native";
import { ThemedText } from "@/ui/text/themed-text";
import { Icon } from "@/ui/theme/icon";
import { Pressable } from "@/ui/theme/pressable";
import { useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";

type ActionRowProps = { label: string; onPress: () => void; disabled?: boolean; danger?: boolean };

/** An action that takes a whole row of its panel. */
export function ActionRow({ label, onPress, disabled = false, danger = false }: ActionRowProps) {
  const colors = useThemeColors();
  // Disabled wins over pressed: a disabled row stays at 0.45 opacity, while an enabled one drops
  // from 1 to 0.7 for as long as it is held.
  return (
    <Pressable
      role="button"
      aria-label={label}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [styles.row, { borderColor: colors.line, opacity: disabled ? 0.45 : pressed ? 0.7 : 1 }]}
    >
      <ThemedText kind="label" strong tone={danger ? "danger" : "accent"} style={styles.label}>
        {label}
      </ThemedText>
      <Icon name="chevron-forward" size={18} color={colors.muted} />
    </Pressable>
  );
}

export const RowAction = ActionRow;

/**
 * The negative bottom margin is as large as the bottom padding, so the padding adds no space below
 * the row in its panel.
 */
const styles = StyleSheet.create({
  row: {
    minHeight: 44,
    flexDirection: "row",
    alignItems: "center",
    gap: spacingTokens.sm,
    borderTopWidth: StyleSheet.hairlineWidth,
    marginBottom: -spacingTokens.sm,
    paddingVertical: spacingTokens.sm,
  },
  label: { flex: 1 },
});
