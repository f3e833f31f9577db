import type { KeyValueBackend } from "@/platform/storage/key-value-backend";
import { secureStorage } from "@/platform/storage/secure-storage";

export const THEME_PREFERENCES = ["system", "light", "dark"] as const;

export type ThemePreference = (typeof THEME_PREFERENCES)[number];

export type ThemeScheme = "light" | "dark";

export const THEME_PREFERENCE_LABELS: Record<ThemePreference, string> = { system: "System", light: "Light", dark: "Dark" };

export const THEME_PREFERENCE_KEY = "tovrek_gym_theme_preference";

type PreferenceStore = Pick<KeyValueBackend, "getItem" | "setItem">;

/** Anything but one of the three exact texts means "system". */
export function parseThemePreference(value: unknown): ThemePreference {
  return value === "light" || value === "dark" ? value : "system";
}

export function resolveThemeScheme(preference: ThemePreference, phoneScheme: string | null | undefined): ThemeScheme {
  if (preference === "light" || preference === "dark") return preference;
  return phoneScheme === "dark" ? "dark" : "light";
}

export async function readThemePreference(store: PreferenceStore = secureStorage): Promise<ThemePreference> {
  try {
    return parseThemePreference(await store.getItem(THEME_PREFERENCE_KEY));
  } catch {
    return "system";
  }
}

/** A choice that cannot be stored still holds until the application ends. */
export async function writeThemePreference(preference: ThemePreference, store: PreferenceStore = secureStorage): Promise<void> {
  try {
    await store.setItem(THEME_PREFERENCE_KEY, preference);
  } catch {
    // Nothing to tell: the screens already show the choice.
  }
}
