/*
 * Draws a modal list of texts to pick one from. The component keeps no state of its own: `visible`
 * and `selected` come from the caller, and a choice goes back through `onSelect`, followed by
 * `onClose`. The dimmed backdrop, the Cancel button and the platform's back request call `onClose`
 * alone and report no choice. The caller must answer `onClose` by setting `visible` to false, or
 * the list stays on the screen.
 */
import { Modal, Pressable, ScrollView, StyleSheet, Text, View } from "react-native";
import { pressOnSpace } from "@/platform/space-key";
import { ActionButton } from "./action-button";
import { FocusPressable } from "./focus-ring";
import { useModalAnimation } from "./modal-animation";
import { Panel } from "./panel";
import { fontFamilies, typographyTokens, useThemeColors } from "./theme";
import { radiusTokens, SCRIM, spacingTokens } from "./tokens";

type OptionSheetProps = {
  visible: boolean;
  title: string;
  /**
   * Each text is also its row's React key and spoken name, so the texts must differ: two equal
   * ones would share a key and both be marked when chosen.
   */
  options: readonly string[];
  /** May be absent from the options. */
  selected: string;
  onSelect: (option: string) => void;
  onClose: () => void;
};

/** One text out of a fixed list. A tap on the option already chosen selects it again and closes the sheet. */
export function OptionSheet({ visible, title, options, selected, onSelect, onClose }: OptionSheetProps) {
  const colors = useThemeColors();
  const animation = useModalAnimation("fade");
  // Reports the choice first and closes after it, within the same press. `onClose` cannot tell a
  // choice from a cancel, so a caller that needs to know must note it in `onSelect`.
  const choose = (option: string) => {
    onSelect(option);
    onClose();
  };
  return (
    <Modal transparent visible={visible} animationType={animation} onRequestClose={onClose} aria-label={title}>
      <View style={styles.screen}>
        <Pressable role="button" aria-label={`Close ${title}`} tabIndex={-1} onPress={onClose} style={[StyleSheet.absoluteFill, styles.backdrop]} />
        <View accessibilityViewIsModal style={[styles.card, { backgroundColor: colors.panel }]}>
          <Panel title={title}>
            <ScrollView role="radiogroup" aria-label={title} style={styles.list}>
              {options.map((option) => {
                // The comparison is exact: with the options "Cash" and "Card", a `selected` of
                // "card" marks no row.
                const chosen = option === selected;
                return (
                  <FocusPressable
                    key={option}
                    role="radio"
                    aria-label={option}
                    aria-checked={chosen}
                    onPress={() => choose(option)}
                    {...pressOnSpace(() => choose(option))}
                    style={({ pressed }) => [styles.option, chosen && { backgroundColor: colors.soft }, { opacity: pressed ? 0.75 : 1 }]}
                  >
                    <Text style={[styles.optionLabel, { color: colors.text }]}>{chosen ? `${option} ✓` : option}</Text>
                  </FocusPressable>
                );
              })}
            </ScrollView>
            <ActionButton label="Cancel" variant="quiet" onPress={onClose} />
          </Panel>
        </View>
      </View>
    </Modal>
  );
}

/**
 * With rows at their least height of 48, six take 288 of the list's 320, and 32 of the seventh
 * shows.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, justifyContent: "center", alignItems: "center", padding: spacingTokens.lg },
  backdrop: { backgroundColor: SCRIM },
  card: { width: "100%", maxWidth: 480, maxHeight: "80%", borderRadius: radiusTokens.lg },
  list: { maxHeight: 320, flexGrow: 0 },
  // At this height the list ends within a row, which shows that it goes on.
  option: { minHeight: 48, justifyContent: "center", borderRadius: radiusTokens.sm, paddingHorizontal: spacingTokens.md, paddingVertical: spacingTokens.sm },
  optionLabel: { fontFamily: fontFamilies.medium, fontSize: typographyTokens.sizes.body },
});
