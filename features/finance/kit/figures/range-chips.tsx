import type { ReactNode } from "react";
import { WrapRow } from "@/ui/blocks/wrap-row";
import { OptionChip } from "@/ui/forms/option-chip";
import type { ReportPreset } from "./report-days";

type RangeChipsProps = {
  presets: readonly ReportPreset[];
  /** The days in use; null marks no preset. */
  range: { from: string; to: string } | null;
  onSelect: (preset: ReportPreset) => void;
  /** Further chips. */
  children?: ReactNode;
};

/** Marks every preset that has exactly the days in use: on the 7th, "Last 7 days" and "This month" are the same. */
export function RangeChips({ presets, range, onSelect, children }: RangeChipsProps) {
  return (
    <WrapRow role="radiogroup" aria-label="Range">
      {presets.map((preset) => (
        <OptionChip key={preset.key} label={preset.label} selected={preset.from === range?.from && preset.to === range.to} onPress={() => onSelect(preset)} />
      ))}
      {children}
    </WrapRow>
  );
}
