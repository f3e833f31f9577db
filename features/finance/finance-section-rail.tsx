/*
 * Draws the finance sections as a scrolling row of chips and marks the active one. It keeps no
 * choice itself: a press only reports the id, and the mark moves when the parent passes a new
 * `active`.
 */
import { StyleSheet, View } from "react-native";
import { ChipScroller } from "@/ui/forms/chip-rows";
import { OptionChip } from "@/ui/forms/option-chip";
import { useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";

/**
 * `Id` ties the three props together, so `onSelect` hands back an id of the caller's own union and
 * needs no check there.
 */
type FinanceSectionRailProps<Id extends string> = {
  active: Id;
  onSelect: (id: Id) => void;
  sections: readonly { id: Id; label: string }[];
};

export function FinanceSectionRail<Id extends string>({ active, onSelect, sections }: FinanceSectionRailProps<Id>) {
  const colors = useThemeColors();
  // The negative side margin widens the band by `lg` on both sides, and the equal padding brings
  // the chips back into line. The two must change together.
  return (
    <View style={[styles.rail, { backgroundColor: colors.panel, borderColor: colors.line }]}>
      <ChipScroller label="Finance sections">
        {sections.map(({ id, label }) => (
          <OptionChip key={id} label={label} selected={id === active} onPress={() => onSelect(id)} />
        ))}
      </ChipScroller>
    </View>
  );
}

// A band from edge to edge sets the sections apart from the filters that many of them begin with.
const styles = StyleSheet.create({
  rail: {
    marginHorizontal: -spacingTokens.lg,
    paddingHorizontal: spacingTokens.lg,
    paddingVertical: spacingTokens.sm,
    borderTopWidth: 1,
    borderBottomWidth: 1,
  },
});
