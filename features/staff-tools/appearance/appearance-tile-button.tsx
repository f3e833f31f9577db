/*
 * Draws one choice of theme as a radio button: a framed miniature screen with a label and caption.
 * The selection and both animated values come from the parent; a press is merely reported, and the
 * look changes once `selected` comes back changed. Large text turns the column into a row, with a
 * smaller frame and the words beside it.
 */
import { Animated, StyleSheet, View } from "react-native";
import { useIsLargeText } from "@/ui/text/text-scale";
import { ThemedText } from "@/ui/text/themed-text";
import { Icon } from "@/ui/theme/icon";
import { Pressable } from "@/ui/theme/pressable";
import { useThemeColors } from "@/ui/theme/theme";
import { radiusTokens, spacingTokens } from "@/ui/theme/tokens";
import { PREVIEW_HEIGHT, PREVIEW_WIDTH, ThemePreviewTile } from "./theme-preview-tile";
import { type AppearanceTile, themeTileAccessibilityLabel } from "./theme-previews";

type AppearanceTileButtonProps = {
  tile: AppearanceTile;
  /**
   * Besides the colours this decides who follows `scale`: an unselected tile stays at the constant
   * 1, so a value shared by several tiles moves the chosen one alone.
   */
  selected: boolean;
  /** Of the selected tile. */
  scale: Animated.Value;
  /**
   * Has no effect on an unselected tile, because the badge it fades is not rendered there.
   */
  badgeOpacity: Animated.Value;
  onPress: () => void;
  /**
   * Joined with the preference, so that "a" becomes "a-dark" or "a-light": tiles drawn with one
   * prefix still get distinct clip path ids.
   */
  idPrefix: string;
};

export function AppearanceTileButton({ tile, selected, scale, badgeOpacity, onPress, idPrefix }: AppearanceTileButtonProps) {
  const colors = useThemeColors();
  const isLargeText = useIsLargeText();
  // React Native counts a border inside the box, so going from 1 to 2 keeps the frame's outer size
  // and shifts no neighbour; the drawing inside gives up the room.
  const border = selected ? { borderWidth: 2, borderColor: colors.accent } : { borderWidth: 1, borderColor: colors.line };
  return (
    <Pressable
      role="radio"
      aria-label={themeTileAccessibilityLabel(tile)}
      aria-checked={selected}
      onPress={onPress}
      style={({ pressed }) => [isLargeText ? styles.line : styles.tile, pressed && styles.pressed]}
    >
      <Animated.View
        style={[styles.frame, isLargeText && styles.small, border, { backgroundColor: colors.panel, transform: [{ scale: selected ? scale : 1 }] }]}
      >
        <ThemePreviewTile preference={tile.preference} idPrefix={`${idPrefix}-${tile.preference}`} />
        {selected ? (
          <Animated.View style={[styles.badge, { backgroundColor: colors.accent, borderColor: colors.panel, opacity: badgeOpacity }]}>
            <Icon name="checkmark" size={13} color={colors.onPrimary} />
          </Animated.View>
        ) : null}
      </Animated.View>
      <View style={isLargeText ? styles.wordsBeside : styles.words}>
        <ThemedText kind="label" strong tone={selected ? "accent" : "text"}>
          {tile.label}
        </ThemedText>
        <ThemedText kind="caption" tone="muted" style={!isLargeText && styles.caption}>
          {tile.caption}
        </ThemedText>
      </View>
    </Pressable>
  );
}

/**
 * `small` has to follow `frame` in the style list, as its width of 72 replaces the 100%. The
 * height comes from the aspect ratio 108 / 136: a frame at its full 132 is about 166 high, one of
 * 72 about 91.
 */
const styles = StyleSheet.create({
  tile: { flex: 1, minWidth: 0, alignItems: "center", gap: spacingTokens.xs },
  line: { flexDirection: "row", alignItems: "center", gap: spacingTokens.md },
  pressed: { opacity: 0.85 },
  frame: { width: "100%", maxWidth: 132, aspectRatio: PREVIEW_WIDTH / PREVIEW_HEIGHT, borderRadius: radiusTokens.md, overflow: "hidden" },
  small: { width: 72 },
  words: { alignItems: "center", gap: spacingTokens.xs },
  wordsBeside: { flex: 1 },
  badge: { position: "absolute", top: 5, right: 5, width: 22, height: 22, borderRadius: 11, borderWidth: 2, alignItems: "center", justifyContent: "center" },
  // Two lines, whatever the caption needs, so that the tiles end at one height.
  caption: { minHeight: 34, textAlign: "center" },
});
