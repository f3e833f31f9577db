import { Children, type ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { useThemeColors } from "@/ui/theme/theme";
import { radiusTokens } from "@/ui/theme/tokens";

/** A card of rows with a hairline between them; a child left out by a condition takes no place. */
export function ListCard({ children }: { children: ReactNode }) {
  const colors = useThemeColors();
  return (
    <View style={[styles.card, { backgroundColor: colors.panel, borderColor: colors.line }]}>
      {Children.toArray(children).map((row, place) => (
        <View key={(row as { key?: string }).key ?? place} style={place > 0 && [styles.divided, { borderColor: colors.line }]}>
          {row}
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  card: { borderWidth: 1, borderRadius: radiusTokens.lg, overflow: "hidden" },
  divided: { borderTopWidth: StyleSheet.hairlineWidth },
});
