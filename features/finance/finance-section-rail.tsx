import { ChipScroller } from "@/ui/forms/chip-rows";
import { OptionChip } from "@/ui/forms/option-chip";

type FinanceSectionRailProps<Id extends string> = {
  active: Id;
  onSelect: (id: Id) => void;
  sections: readonly { id: Id; label: string }[];
};

export function FinanceSectionRail<Id extends string>({ active, onSelect, sections }: FinanceSectionRailProps<Id>) {
  return (
    <ChipScroller label="Finance sections">
      {sections.map(({ id, label }) => (
        <OptionChip key={id} label={label} selected={id === active} onPress={() => onSelect(id)} />
      ))}
    </ChipScroller>
  );
}
