import { StyleSheet } from "react-native";
import { ThemedText } from "@/ui/text/themed-text";
import { FocusPressable } from "@/ui/theme/focus-ring";
import { fontFamilies, typographyTokens } from "@/ui/theme/theme";

/** A small action in the head of a panel. */
export function LinkButton({ label, onPress, disabled = false }: { label: string; onPress: () => void; disabled?: boolean }) {
  return (
    <FocusPressable
      role="button"
      aria-label={label}
      aria-disabled={disabled}
      disabled={disabled}
      hitSlop={8}
      onPress={onPress}
      style={({ pressed }) => [styles.button, { opacity: disabled ? 0.4 : pressed ? 0.75 : 1 }]}
    >
      <ThemedText tone="accent" style={styles.label}>
        {label}
      </ThemedText>
    </FocusPressable>
  );
}

const styles = StyleSheet.create({
  // A browser has no wider touch area, so the button itself is as large as a finger.
  button: { minWidth: 44, minHeight: 44, alignItems: "center", justifyContent: "center" },
  label: { fontFamily: fontFamilies.semibold, fontSize: typographyTokens.sizes.label },
});
