/*
 * Holds the wording of the theme choices and the colours of their miniatures, with small pure
 * functions that turn a preference into what a tile needs. A tile draws the palette from
 * `themePreviewPalette` first and lays the dark one over part of it when `themePreviewIsSplit`
 * says so.
 */
import { THEME_PREFERENCE_LABELS, type ThemePreference } from "@/ui/theme/theme-preference";

export type AppearanceTile = { preference: ThemePreference; label: string; caption: string };

export const APPEARANCE_TILES: readonly AppearanceTile[] = [
  { preference: "system", label: THEME_PREFERENCE_LABELS.system, caption: "Follows your phone" },
  { preference: "light", label: THEME_PREFERENCE_LABELS.light, caption: "Always bright" },
  { preference: "dark", label: THEME_PREFERENCE_LABELS.dark, caption: "Always dim" },
];

export type PreviewPalette = Record<"surface" | "panel" | "line" | "accent" | "text" | "muted", string>;

/** Fixed: a miniature looks the same whatever theme is in force around it. */
export const THEME_PREVIEW_PALETTES: { light: PreviewPalette; dark: PreviewPalette } = {
  light: { surface: "#f4f7fb", panel: "#ffffff", line: "#e2e8f0", accent: "#0e7490", text: "#0a0f1c", muted: "#cbd5e1" },
  dark: { surface: "#0a0f1c", panel: "#0f1626", line: "#1e293b", accent: "#3dd6ff", text: "#e2e8f0", muted: "#2a3850" },
};

export function themePreviewPalette(preference: ThemePreference): PreviewPalette {
  // "system" gets the light palette too: it is the base layer of the split preview, whose other
  // part is drawn in dark.
  return THEME_PREVIEW_PALETTES[preference === "dark" ? "dark" : "light"];
}

/** Whether a preview shows both looks side by side. */
export function themePreviewIsSplit(preference: ThemePreference): boolean {
  return preference === "system";
}

export function themeTileAccessibilityLabel({ label, caption }: AppearanceTile): string {
  // The caption is put in as a sentence of its own, so it must come without a full stop: "Always
  // dim" is read as "Always dim."
  return `Use the ${label} theme. ${caption}.`;
}
