/*
 * Keeps the user's choice of light, dark or the phone's setting, works out the scheme to draw from
 * it and shares both through a context. A choice is applied at once and stored in the background;
 * the stored one is read once, after mounting. The hooks also work with no provider above them,
 * where the phone's setting counts.
 */
import { createContext, type ReactNode, use, useCallback, useEffect, useEffectEvent, useMemo, useRef, useState } from "react";
import { useColorScheme } from "react-native";
import { showColorScheme } from "@/platform/page/color-scheme";
import { readThemePreference, resolveThemeScheme, type ThemePreference, type ThemeScheme, writeThemePreference } from "./theme-preference";

type Appearance = {
  preference: ThemePreference;
  scheme: ThemeScheme;
  setPreference: (preference: ThemePreference) => void;
};

const AppearanceContext = createContext<Appearance | null>(null);

/** Holds the light or dark choice for the whole application. Until the stored one is read, the phone's setting counts. */
export function AppearanceProvider({ onKnown, children }: { onKnown?: () => void; children: ReactNode }) {
  const phoneScheme = useColorScheme();
  const [preference, hold] = useState<ThemePreference>("system");
  // A choice made while the stored one is still being read must not be overwritten by it. A ref
  // will do, since nothing drawn depends on it.
  const isChosen = useRef(false);

  // The effect below runs once, yet this sees the latest `onKnown`, which is told even when the
  // stored choice came too late to count.
  const takeStored = useEffectEvent((stored: ThemePreference) => {
    if (!isChosen.current) hold(stored);
    onKnown?.();
  });
  useEffect(() => {
    let mounted = true;
    void readThemePreference().then((stored) => {
      if (mounted) takeStored(stored);
    });
    return () => {
      mounted = false;
    };
  }, []);

  const setPreference = useCallback((choice: ThemePreference) => {
    isChosen.current = true;
    hold(choice);
    void writeThemePreference(choice);
  }, []);

  const scheme = resolveThemeScheme(preference, phoneScheme);
  useEffect(() => showColorScheme(scheme, preference === "system"), [scheme, preference]);
  const appearance = useMemo(() => ({ preference, scheme, setPreference }), [preference, scheme, setPreference]);
  return <AppearanceContext value={appearance}>{children}</AppearanceContext>;
}

export function useAppearancePreference(): Pick<Appearance, "preference" | "setPreference"> {
  const appearance = use(AppearanceContext);
  return appearance ?? OUTSIDE;
}

export function useAppearanceScheme(): ThemeScheme {
  const phoneScheme = useColorScheme();
  return use(AppearanceContext)?.scheme ?? resolveThemeScheme("system", phoneScheme);
}

function ignoreChoice() {}

const OUTSIDE = { preference: "system" as const, setPreference: ignoreChoice };
