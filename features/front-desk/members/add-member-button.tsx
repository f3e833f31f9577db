/*
 * Draws the round button that opens the add-member form; where it leads is left to the caller's
 * onPress.
 */
import { StyleSheet } from "react-native";
import { Icon } from "@/ui/theme/icon";
import { Pressable } from "@/ui/theme/pressable";
import { useThemeColors } from "@/ui/theme/theme";

export function AddMemberButton({ onPress }: { onPress: () => void }) {
  const colors = useThemeColors();
  return (
    <Pressable
      role="button"
      aria-label="Add member"
      accessibilityHint="Opens the add-member form"
      onPress={onPress}
      style={({ pressed }) => [styles.button, { backgroundColor: colors.primary, opacity: pressed ? 0.7 : 1 }]}
    >
      <Icon name="add" size={26} color={colors.onPrimary} />
    </Pressable>
  );
}

/**
 * A radius of 22 is half of 44, which makes the square a circle around the centred icon.
 */
const styles = StyleSheet.create({ button: { width: 44, height: 44, borderRadius: 22, alignItems: "center", justifyContent: "center" } });
