import { StyleSheet, View, type ViewStyle } from "react-native";
import { Pressable } from "@/ui/theme/pressable";
import { SCRIM } from "@/ui/theme/tokens";

/**
 * The dimmed screen behind a sheet; where it has a label, a tap on it closes the sheet. It stands after the sheet, which rises above it by
 * `aboveScrim`: a browser gives the focus to the first control of an opened layer.
 */
export function Scrim({ label, onPress }: { label: string | undefined; onPress: () => void }) {
  if (!label) return <View style={[StyleSheet.absoluteFill, styles.scrim]} />;
  return (
    <Pressable
      role="button"
      aria-label={label}
      tabIndex={-1}
      style={[StyleSheet.absoluteFill, styles.scrim, styles.ringless]}
      onPress={onPress}
      // The screen reader of iPhones would tap in its middle, where the sheet stands.
      onAccessibilityTap={onPress}
    />
  );
}

export const aboveScrim: ViewStyle = { zIndex: 1 };

const styles = StyleSheet.create({
  scrim: { backgroundColor: SCRIM },
  // It holds the focus while a sheet still loads its first control.
  ringless: { outlineStyle: "solid", outlineWidth: 0 },
});
