/*
 * Shows the gyms as rows in a bottom sheet, marks the selected one and reports a press. It holds
 * no state of its own: the caller decides whether it is visible, which gym is selected and what a
 * choice does. The heading stays in place while a long list scrolls beneath it.
 */
import { use } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import { SafeAreaInsetsContext } from "react-native-safe-area-context";
import { Sheet } from "@/ui/sheets/sheet";
import { ThemedText } from "@/ui/text/themed-text";
import { Icon } from "@/ui/theme/icon";
import { Pressable } from "@/ui/theme/pressable";
import { useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";

export type GymChoice = { id: string; name: string };

type GymListProps = {
  visible: boolean;
  gyms: readonly GymChoice[];
  /**
   * With null, or an id that isn't in the list, no row is marked.
   */
  selectedId: string | null;
  /**
   * Also called for the gym that is already selected. A choice doesn't call `onClose`, so closing
   * the sheet afterwards is up to the caller.
   */
  onChoose: (businessId: string) => void;
  onClose: () => void;
};

/** The sheet at the bottom of the screen in which a gym is chosen. */
export function GymList({ visible, gyms, selectedId, onChoose, onClose }: GymListProps) {
  const colors = useThemeColors();
  // Reads the context itself because `useSafeAreaInsets` throws where there is no provider; here
  // the inset is then 0. It is added to the padding so that the last row stays clear of the system
  // bar at the bottom.
  const bottomInset = use(SafeAreaInsetsContext)?.bottom ?? 0;
  return (
    <Sheet visible={visible} title="Choose a gym" motion="fade" tallest="80%" closeBeside="Close the gym list" onClose={onClose}>
      <View style={[styles.body, { paddingBottom: spacingTokens.lg + bottomInset }]}>
        <ThemedText kind="heading" role="heading" aria-level={2}>
          Choose a gym
        </ThemedText>
        <ScrollView style={styles.list}>
          {gyms.map((gym) => {
            const selected = gym.id === selectedId;
            return (
              <Pressable
                key={gym.id}
                role="button"
                aria-label={gym.name}
                // Phones read the first, browsers the second: there a button has no "selected".
                accessibilityState={{ selected }}
                aria-current={selected}
                onPress={() => onChoose(gym.id)}
                style={({ pressed }) => [styles.row, { borderTopColor: colors.line, opacity: pressed ? 0.75 : 1 }]}
              >
                <ThemedText kind="row" style={styles.name}>
                  {gym.name}
                </ThemedText>
                {selected ? <Icon name="checkmark" size={20} color={colors.accent} /> : null}
              </Pressable>
            );
          })}
        </ScrollView>
      </View>
    </Sheet>
  );
}

/**
 * `body` and `list` may shrink, so that many gyms scroll within the sheet's greatest height
 * instead of running out of it. `list` doesn't grow, so a few gyms leave the sheet small.
 */
const styles = StyleSheet.create({
  body: {
    flexShrink: 1,
    paddingTop: spacingTokens.lg,
    paddingHorizontal: spacingTokens.lg,
    gap: spacingTokens.md,
  },
  list: { flexGrow: 0, flexShrink: 1 },
  row: { minHeight: 52, flexDirection: "row", alignItems: "center", gap: spacingTokens.sm, borderTopWidth: 1, paddingVertical: spacingTokens.sm },
  name: { flex: 1 },
});
