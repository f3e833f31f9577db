import { Pressable, StyleSheet, type ViewStyle } from "react-native";
import { SCRIM } from "@/ui/theme/tokens";

/**
 * The dimmed screen behind a sheet; a tap on it closes the sheet. It stands after the sheet, which rises above it by
 * `aboveScrim`: a browser gives the focus to the first control of an opened layer.
 */
export function Scrim({ label, onPress }: { label: string; onPress: () => void }) {
  return <Pressable role="button" aria-label={label} tabIndex={-1} style={[StyleSheet.absoluteFill, styles.scrim]} onPress={onPress} />;
}

export const aboveScrim: ViewStyle = { zIndex: 1 };

const styles = StyleSheet.create({ scrim: { backgroundColor: SCRIM } });
