/*
 * Draws a pressable tile whose size comes from the caller and whose colours come from the theme.
 * `primary` switches background, border, icon and label together, so that they stay readable on
 * each other. The press goes straight to `onPress`, with `Pressable` told when the tile is
 * disabled.
 */
import { type StyleProp, StyleSheet, Text, type ViewStyle } from "react-native";
import { Icon, type IconName } from "@/ui/theme/icon";
import { Pressable } from "@/ui/theme/pressable";
import { fontFamilies, typographyTokens, useThemeColors } from "@/ui/theme/theme";
import { radiusTokens, spacingTokens } from "@/ui/theme/tokens";

type ActionTileProps = {
  icon: IconName;
  label: string;
  onPress: () => void;
  disabled?: boolean;
  primary?: boolean;
  /** How large the tile is, and its share of the row. */
  style: StyleProp<ViewStyle>;
};

/** An icon above its label, for what the desk does all day. */
export function ActionTile({ icon, label, onPress, disabled = false, primary = false, style }: ActionTileProps) {
  const colors = useThemeColors();
  const face = primary ? { backgroundColor: colors.primary, borderColor: colors.primary } : { backgroundColor: colors.panel, borderColor: colors.line };
  // Later styles win: the caller's `style` may override the tile and its face, but not the
  // opacity, which comes last. Disabled is tested before pressed, so a disabled tile stays at 0.4
  // and never shows 0.7.
  return (
    <Pressable
      role="button"
      aria-label={label}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [styles.tile, face, style, { opacity: disabled ? 0.4 : pressed ? 0.7 : 1 }]}
    >
      <Icon name={icon} size={22} color={primary ? colors.onPrimary : colors.accent} />
      <Text style={[styles.label, { color: primary ? colors.onPrimary : colors.text }]}>{label}</Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  tile: {
    flexGrow: 1,
    alignItems: "center",
    justifyContent: "center",
    gap: spacingTokens.xs,
    padding: spacingTokens.sm,
    borderWidth: 1,
    borderRadius: radiusTokens.md,
  },
  label: { fontFamily: fontFamilies.semibold, fontSize: typographyTokens.sizes.body, textAlign: "center" },
});
