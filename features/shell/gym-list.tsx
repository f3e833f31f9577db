import { use } from "react";
import { Modal, ScrollView, StyleSheet, Text, View } from "react-native";
import { SafeAreaInsetsContext } from "react-native-safe-area-context";
import { useModalAnimation } from "@/ui/sheets/modal-animation";
import { aboveScrim, Scrim } from "@/ui/sheets/scrim";
import { FocusPressable } from "@/ui/theme/focus-ring";
import { Icon } from "@/ui/theme/icon";
import { fontFamilies, typographyTokens, useThemeColors } from "@/ui/theme/theme";
import { radiusTokens, spacingTokens } from "@/ui/theme/tokens";

export type GymChoice = { id: string; name: string };

type GymListProps = {
  visible: boolean;
  gyms: readonly GymChoice[];
  selectedId: string | null;
  onChoose: (businessId: string) => void;
  onClose: () => void;
};

/** The sheet at the bottom of the screen in which a gym is chosen. */
export function GymList({ visible, gyms, selectedId, onChoose, onClose }: GymListProps) {
  const colors = useThemeColors();
  const animation = useModalAnimation("fade");
  const bottomInset = use(SafeAreaInsetsContext)?.bottom ?? 0;
  return (
    <Modal transparent visible={visible} animationType={animation} onRequestClose={onClose} aria-label="Choose a gym">
      <View accessibilityViewIsModal style={[styles.sheet, { backgroundColor: colors.panel, paddingBottom: spacingTokens.lg + bottomInset }]}>
        <Text role="heading" aria-level={2} style={[styles.title, { color: colors.text }]}>
          Choose a gym
        </Text>
        <ScrollView style={styles.list}>
          {gyms.map((gym) => {
            const selected = gym.id === selectedId;
            return (
              <FocusPressable
                key={gym.id}
                role="button"
                aria-label={gym.name}
                // Phones read the first, browsers the second: there a button has no "selected".
                accessibilityState={{ selected }}
                aria-current={selected}
                onPress={() => onChoose(gym.id)}
                style={({ pressed }) => [styles.row, { borderTopColor: colors.line, opacity: pressed ? 0.75 : 1 }]}
              >
                <Text style={[styles.name, { color: colors.text }]}>{gym.name}</Text>
                {selected ? <Icon name="checkmark" size={20} color={colors.accent} /> : null}
              </FocusPressable>
            );
          })}
        </ScrollView>
      </View>
      <Scrim label="Close the gym list" onPress={onClose} />
    </Modal>
  );
}

const styles = StyleSheet.create({
  sheet: {
    ...aboveScrim,
    marginTop: "auto",
    maxHeight: "80%",
    borderTopLeftRadius: radiusTokens.lg,
    borderTopRightRadius: radiusTokens.lg,
    paddingTop: spacingTokens.lg,
    paddingHorizontal: spacingTokens.lg,
    gap: spacingTokens.md,
  },
  title: { fontFamily: fontFamilies.semibold, fontSize: typographyTokens.sizes.title },
  list: { flexGrow: 0, flexShrink: 1 },
  row: { minHeight: 52, flexDirection: "row", alignItems: "center", gap: spacingTokens.sm, borderTopWidth: 1, paddingVertical: spacingTokens.sm },
  name: { flex: 1, fontFamily: fontFamilies.medium, fontSize: typographyTokens.sizes.rowTitle },
});
