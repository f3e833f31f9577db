import { useAppearanceScheme } from "@/ui/theme/appearance";

const LIGHT = ["#0e7490", "#6d28d9", "#b45309", "#047857", "#b91c1c", "#0a0f1c"] as const;
const DARK = ["#3dd6ff", "#c4b1ff", "#ffb547", "#00e676", "#ff8a95", "#e2e8f0"] as const;

/** The series colours of the scheme in force. */
export function useChartPalette(): readonly string[] {
  return useAppearanceScheme() === "dark" ? DARK : LIGHT;
}

/** A seventh series takes the first colour again. */
export function chartColor(palette: readonly string[], index: number): string {
  return palette[index % palette.length]!;
}
