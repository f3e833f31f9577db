/*
 * Lets the user choose the days of the report, either by a preset or by typing both ends. The
 * choice itself lives in the reports object that the caller passes in; this panel keeps only
 * whether the date fields are open. Both ways of choosing end in setChoice, and the range in use
 * comes back through from and to.
 */
import { useState } from "react";
import { FinanceField } from "@/features/finance/kit/fields/finance-field";
import { RangeChips } from "@/features/finance/kit/figures/range-chips";
import { Panel } from "@/ui/blocks/panel";
import { SideBySide } from "@/ui/forms/date-time-fields";
import { OptionChip } from "@/ui/forms/option-chip";
import { ScreenEntries } from "@/ui/forms/screen-entries";
import { formatDay } from "@/ui/text/display-dates";
import { ThemedText } from "@/ui/text/themed-text";
import { daysToEdit, type ReportDays, typeDay } from "./report-range";
import type { Reports } from "./use-reports";

const INFO = ["Presets anchor on the gym’s own today.", "Custom ranges are inclusive: at most 366 days, and 92 days for the daily chart."] as const;

export function ReportRangePanel({ reports: { choice, setChoice, presets, from, to, hasTotals } }: { reports: Reports }) {
  const [isCustom, setIsCustom] = useState(false);
  // What the fields hold, which may be empty or half typed, whereas from and to are the days in
  // use.
  const shown = daysToEdit(choice, presets);
  // Builds on the choice held at that moment, so quick edits of both fields do not lose each
  // other. The first edit after a preset empties the other end: typing a start of 2026-12-01
  // leaves the end blank until it is typed too.
  const type = (day: Partial<ReportDays>) => setChoice((held) => typeDay(held, day));
  return (
    <Panel title="Report range" info={INFO}>
      <RangeChips
        presets={presets}
        range={choice.kind === "applied" ? choice : null}
        onSelect={(preset) => {
          setIsCustom(false);
          // Stores the days themselves and not the preset's key, so the range stays put and can be
          // matched against the chips.
          setChoice({ kind: "applied", from: preset.from, to: preset.to });
        }}
      >
        <OptionChip label="Custom" selected={isCustom} onPress={() => setIsCustom(true)} />
      </RangeChips>
      {isCustom ? (
        <ScreenEntries value={null}>
          <SideBySide
            first={
              <FinanceField label="From (YYYY-MM-DD)" dateForm="YYYY-MM-DD" hint="Gym time" value={shown.from} onChangeText={(text) => type({ from: text })} />
            }
            second={<FinanceField label="To (YYYY-MM-DD)" dateForm="YYYY-MM-DD" hint="Gym time" value={shown.to} onChangeText={(text) => type({ to: text })} />}
          />
        </ScreenEntries>
      ) : (
        <ThemedText kind="label">{rangeText(from, to)}</ThemedText>
      )}
      {hasTotals ? null : (
        <ThemedText kind="label" tone="danger">
          Pick an inclusive range of at most 366 days.
        </ThemedText>
      )}
    </Panel>
  );
}

/**
 * Shared with the report's totals panel, so both write a range the same way.
 */
export function rangeText(from: string, to: string): string {
  return `${formatDay(from)} – ${formatDay(to)}`;
}
