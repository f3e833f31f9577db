/*
 * Shows a pressable checkbox row with a mark, a label and an optional detail. The parent holds the
 * state: a press only reports through `onPress`, and the mark changes once `checked` comes back
 * different. The row also passes its lock, value and view to `useEntry` and calls the function it
 * gets back on presses that count as input.
 */
import { useRef } from "react";
import { type HostInstance, StyleSheet, Text, View } from "react-native";
import { Pressable } from "@/ui/theme/pressable";
import { fontFamilies, typographyTokens, useThemeColors } from "@/ui/theme/theme";
import { radiusTokens, spacingTokens } from "@/ui/theme/tokens";
import { useEntry } from "./screen-entries";

type CheckRowProps = {
  label: string;
  /** Says to a screen reader what only the detail tells the eye. */
  spokenLabel?: string;
  /**
   * The row's own `aria-label` stands in for the texts inside it, so a detail that matters has to
   * be repeated in `spokenLabel`.
   */
  detail?: string;
  checked: boolean;
  onPress: () => void;
  disabled?: boolean;
  /** Changes only what is shown, nothing that is saved. */
  onlyShows?: boolean;
};

/** A row to tick. The screen changes `checked`; the row never does so itself. */
export function CheckRow({ label, spokenLabel = label, detail, checked, onPress, disabled = false, onlyShows = false }: CheckRowProps) {
  const colors = useThemeColors();
  const row = useRef<HostInstance>(null);
  const enter = useEntry({ isLocked: disabled, value: checked, view: row });
  const press = () => {
    // Runs before `onPress`, and so before the screen can change `checked`. A row that only
    // changes the display skips it.
    if (!onlyShows) enter();
    onPress();
  };
  // Being disabled wins over being pressed: the opacity is then 0.5, whether or not a finger is
  // down.
  return (
    <Pressable
      ref={row}
      role="checkbox"
      aria-label={spokenLabel}
      aria-checked={checked}
      disabled={disabled}
      onPress={press}
      style={({ pressed }) => [
        styles.row,
        { backgroundColor: checked ? colors.soft : "transparent", borderColor: colors.line, opacity: disabled ? 0.5 : pressed ? 0.75 : 1 },
      ]}
    >
      <Text style={[styles.mark, { color: colors.accent }]}>{checked ? "✓" : "○"}</Text>
      <View style={styles.texts}>
        <Text style={[styles.label, { color: colors.text }]}>{label}</Text>
        {detail ? <Text style={[styles.detail, { color: colors.muted }]}>{detail}</Text> : null}
      </View>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  row: {
    minHeight: 44,
    flexDirection: "row",
    alignItems: "center",
    gap: spacingTokens.sm,
    borderWidth: 1,
    borderRadius: radiusTokens.sm,
    paddingHorizontal: spacingTokens.md,
    paddingVertical: spacingTokens.sm,
  },
  mark: { minWidth: 20, textAlign: "center", fontSize: typographyTokens.sizes.rowTitle },
  texts: { flex: 1, gap: 2 },
  label: { fontFamily: fontFamilies.medium, fontSize: typographyTokens.sizes.label },
  detail: { fontFamily: fontFamilies.regular, fontSize: typographyTokens.sizes.caption, lineHeight: 17 },
});
