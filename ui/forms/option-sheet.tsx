import { ScrollView, StyleSheet, Text, useWindowDimensions } from "react-native";
import { ActionButton } from "@/ui/blocks/action-button";
import { Panel } from "@/ui/blocks/panel";
import { Sheet } from "@/ui/sheets/sheet";
import { Pressable } from "@/ui/theme/pressable";
import { fontFamilies, typographyTokens, useThemeColors } from "@/ui/theme/theme";
import { radiusTokens, spacingTokens } from "@/ui/theme/tokens";

type OptionSheetProps = {
  visible: boolean;
  title: string;
  options: readonly string[];
  /** May be absent from the options. */
  selected: string;
  onSelect: (option: string) => void;
  onClose: () => void;
};

const TALLEST_LIST = 320;
/** How much of the screen's height the whole card takes at most. */
const LARGEST_SHARE = 0.8;
/** The height of the title and of "Cancel" with what is around them: a phone on its side has little more. */
const OTHER_PARTS = 130;

/** One text out of a fixed list. A tap on the option already chosen selects it again and closes the sheet. */
export function OptionSheet({ visible, title, options, selected, onSelect, onClose }: OptionSheetProps) {
  const colors = useThemeColors();
  const { height } = useWindowDimensions();
  const choose = (option: string) => {
    onSelect(option);
    onClose();
  };
  return (
    <Sheet visible={visible} title={title} place="middle" motion="fade" closeBeside={`Close ${title}`} onClose={onClose}>
      <Panel title={title}>
        <ScrollView role="radiogroup" aria-label={title} style={{ flexGrow: 0, maxHeight: Math.min(TALLEST_LIST, height * LARGEST_SHARE - OTHER_PARTS) }}>
          {options.map((option) => {
            const chosen = option === selected;
            return (
              <Pressable
                key={option}
                role="radio"
                aria-label={option}
                aria-checked={chosen}
                onPress={() => choose(option)}
                style={({ pressed }) => [styles.option, chosen && { backgroundColor: colors.soft }, { opacity: pressed ? 0.75 : 1 }]}
              >
                <Text style={[styles.optionLabel, { color: colors.text }]}>{chosen ? `${option} ✓` : option}</Text>
              </Pressable>
            );
          })}
        </ScrollView>
        <ActionButton label="Cancel" variant="quiet" onPress={onClose} />
      </Panel>
    </Sheet>
  );
}

const styles = StyleSheet.create({
  // The tallest list ends within a row, which shows that it goes on.
  option: { minHeight: 48, justifyContent: "center", borderRadius: radiusTokens.sm, paddingHorizontal: spacingTokens.md, paddingVertical: spacingTokens.sm },
  optionLabel: { fontFamily: fontFamilies.medium, fontSize: typographyTokens.sizes.body },
});
