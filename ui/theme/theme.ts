import { useAppearanceScheme } from "./appearance";

export type ThemeColors = {
  /** The ground of screens and of text inputs. */
  background: string;
  /** Cards, sheets and unselected chips. */
  panel: string;
  /** Inset fills. */
  raised: string;
  text: string;
  muted: string;
  line: string;
  lineStrong: string;
  accent: string;
  /** The ground under `accent` text. */
  soft: string;
  /** Filled buttons and selected chips, with `onPrimary` on them. */
  primary: string;
  onPrimary: string;
  danger: string;
  dangerSoft: string;
  success: string;
  successSoft: string;
  warning: string;
  warningSoft: string;
  pending: string;
  pendingSoft: string;
  /** The empty part of progress bars and meters. */
  track: string;
};

export const colorTokens: { light: ThemeColors; dark: ThemeColors } = {
  light: {
    background: "#f4f7fb",
    panel: "#ffffff",
    raised: "#eef2f7",
    text: "#0a0f1c",
    muted: "#475569",
    line: "#e2e8f0",
    lineStrong: "#cbd5e1",
    accent: "#0e7490",
    soft: "#e6f8fc",
    primary: "#0a0f1c",
    onPrimary: "#ffffff",
    danger: "#b91c1c",
    dangerSoft: "#fee2e2",
    success: "#047857",
    successSoft: "#dcfce7",
    warning: "#b45309",
    warningSoft: "#fef3c7",
    pending: "#6d28d9",
    pendingSoft: "#ede9fe",
    track: "#e2e8f0",
  },
  dark: {
    background: "#0a0f1c",
    panel: "#0f1626",
    raised: "#1e293b",
    text: "#e2e8f0",
    muted: "#94a3b8",
    line: "#1e293b",
    lineStrong: "#2a3850",
    accent: "#3dd6ff",
    soft: "#0f2a3a",
    primary: "#3dd6ff",
    onPrimary: "#0a0f1c",
    danger: "#ff8a95",
    dangerSoft: "#2e1820",
    success: "#00e676",
    successSoft: "#0b2a22",
    warning: "#ffb547",
    warningSoft: "#2e2414",
    pending: "#c4b1ff",
    pendingSoft: "#221d3a",
    track: "#1e293b",
  },
};

/** Font sizes. Each block sets its own line height. */
export const typographyTokens = {
  sizes: { caption: 12, label: 13, body: 14, rowTitle: 15, section: 18, title: 20, headline: 28 },
} as const;

/** The family name alone picks the weight; a numeric weight would make the platform choose another face. */
export const fontFamilies = {
  regular: "Satoshi-Regular",
  medium: "Satoshi-Medium",
  semibold: "Satoshi-Bold",
  bold: "Satoshi-Bold",
} as const;

export type StatusTone = "success" | "warning" | "danger" | "pending" | "neutral" | "info";

/** The palette in force, always one of the two records themselves. */
export function useThemeColors(): ThemeColors {
  return useAppearanceScheme() === "dark" ? colorTokens.dark : colorTokens.light;
}

export function toneColors(colors: ThemeColors, tone: StatusTone): { fg: string; bg: string } {
  switch (tone) {
    case "success":
      return { fg: colors.success, bg: colors.successSoft };
    case "warning":
      return { fg: colors.warning, bg: colors.warningSoft };
    case "danger":
      return { fg: colors.danger, bg: colors.dangerSoft };
    case "pending":
      return { fg: colors.pending, bg: colors.pendingSoft };
    case "neutral":
      return { fg: colors.muted, bg: colors.raised };
    default:
      return { fg: colors.accent, bg: colors.soft };
  }
}
