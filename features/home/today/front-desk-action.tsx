/*
 * Draws a pressable tile with an icon above a label, in one of two colourings picked by primary.
 * It keeps no state; the caller supplies the action.
 */
import type { ComponentProps } from "react";
import { StyleSheet, Text } from "react-native";
import { FocusPressable } from "@/ui/focus-ring";
import { Icon } from "@/ui/icon";
import { fontFamilies, typographyTokens, useThemeColors } from "@/ui/theme";
import { radiusTokens, spacingTokens } from "@/ui/tokens";

type FrontDeskActionProps = {
  /**
   * Taken from Icon's own props, so a name that Icon does not accept fails type checking.
   */
  icon: ComponentProps<typeof Icon>["name"];
  label: string;
  onPress: () => void;
  primary?: boolean;
};

/** A large tile for what the desk does all day. */
export function FrontDeskAction({ icon, label, onPress, primary = false }: FrontDeskActionProps) {
  const colors = useThemeColors();
  // Both faces set a border colour because the tile has a border of 1 either way; the primary one
  // hides it in its own colour, and the two kinds keep the same size.
  const face = primary ? { backgroundColor: colors.primary, borderColor: colors.primary } : { backgroundColor: colors.panel, borderColor: colors.line };
  // The visible label is cut to one line, while aria-label still gives a screen reader the full
  // text.
  return (
    <FocusPressable role="button" aria-label={label} onPress={onPress} style={({ pressed }) => [styles.tile, face, pressed && styles.pressed]}>
      <Icon name={icon} size={22} color={primary ? colors.onPrimary : colors.accent} />
      <Text numberOfLines={1} style={[styles.label, { color: primary ? colors.onPrimary : colors.text }]}>
        {label}
      </Text>
    </FocusPressable>
  );
}

const styles = StyleSheet.create({
  tile: {
    flexBasis: "46%",
    flexGrow: 1,
    minHeight: 82,
    alignItems: "center",
    justifyContent: "center",
    gap: spacingTokens.sm,
    padding: spacingTokens.sm,
    borderWidth: 1,
    borderRadius: radiusTokens.md,
  },
  pressed: { opacity: 0.7 },
  label: { fontFamily: fontFamilies.semibold, fontSize: typographyTokens.sizes.body },
});
