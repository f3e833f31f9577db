import { Children, type ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { useThemeColors } from "@/ui/theme/theme";
import { radiusTokens, spacingTokens } from "@/ui/theme/tokens";

/** A card of rows with a hairline between them; a child left out by a condition takes no place. */
export function ListCard({ children }: { children: ReactNode }) {
  const colors = useThemeColors();
  return (
    <View style={[styles.card, { backgroundColor: colors.panel, borderColor: colors.line }]}>
      {rowsOf(children).map(({ key, row }, place) => (
        <View key={key} style={place > 0 && [styles.divided, { borderColor: colors.line }]}>
          {row}
        </View>
      ))}
    </View>
  );
}

/** The same rows at the end of a panel, which is their card. */
export function PanelRows({ children }: { children: ReactNode }) {
  const colors = useThemeColors();
  return (
    <View style={styles.inPanel}>
      {rowsOf(children).map(({ key, row }) => (
        <View key={key} style={[styles.divided, { borderColor: colors.line }]}>
          <View style={styles.aligned}>{row}</View>
        </View>
      ))}
    </View>
  );
}

const rowsOf = (children: ReactNode) => Children.toArray(children).map((row, place) => ({ key: (row as { key?: string }).key ?? place, row }));

const styles = StyleSheet.create({
  card: { borderWidth: 1, borderRadius: radiusTokens.lg, overflow: "hidden" },
  inPanel: { marginBottom: -spacingTokens.md },
  // Their texts stand below the panel's title.
  aligned: { marginHorizontal: -spacingTokens.lg },
  divided: { borderTopWidth: StyleSheet.hairlineWidth },
});
