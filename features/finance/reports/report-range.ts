import type { ReportPreset } from "@/features/finance/kit/figures/report-days";

export type ReportDays = { from: string; to: string };

/** "preset" is the range that stands chosen at first, "applied" the days of a pressed one, "typed" what stands in the fields. */
type RangeChoice = { kind: "preset"; key: ReportPreset["key"] } | ({ kind: "applied" | "typed" } & ReportDays);

/** It moves with the gym's today, which is known only once the first report has named the zone. */
export const FIRST_RANGE: RangeChoice = { kind: "preset", key: "last-30" };

/** The days as the fields show them. */
export function daysToEdit(choice: RangeChoice, presets: readonly ReportPreset[]): ReportDays {
  if (choice.kind !== "preset") return choice;
  return presets.find(({ key }) => key === choice.key) ?? { from: "", to: "" };
}

/** An end that was left empty is the gym's today. */
export function daysInUse(choice: RangeChoice, presets: readonly ReportPreset[], today: string): ReportDays {
  const { from, to } = daysToEdit(choice, presets);
  return { from: from || today, to: to || today };
}

/** Typing one end empties the other, unless that one was typed too. */
export function typeDay(choice: RangeChoice, day: Partial<ReportDays>): RangeChoice {
  const typed = choice.kind === "typed" ? { from: choice.from, to: choice.to } : { from: "", to: "" };
  return { kind: "typed", ...typed, ...day };
}
