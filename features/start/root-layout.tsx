import "./background-sync-task";
import { Stack } from "expo-router";
import { useEffect, useState } from "react";
import { useFonts } from "@/platform/page/fonts";
import { hideSplashScreen, holdSplashScreen } from "@/platform/page/splash-screen";
import { NavigationBar, StatusBar } from "@/platform/page/system-bars";
import { AppearanceProvider, useAppearanceScheme } from "@/ui/theme/appearance";
import { fontSources } from "@/ui/theme/fonts";
import { useThemeColors } from "@/ui/theme/theme";
import { readThemePreference, type ThemePreference } from "@/ui/theme/theme-preference";
import { beginInstallation } from "./first-launch";

holdSplashScreen();

/** Then the phone's own fonts and scheme do. */
const LIMIT_MS = 5_000;

/**
 * Everything is drawn inside it. The splash screen stays until the fonts are there or have failed and the chosen look is known,
 * so that no start flashes in the other one, or until that takes too long.
 */
export function RootLayout() {
  const [fontsLoaded, fontsFailed] = useFonts(fontSources);
  const [stored, setStored] = useState<ThemePreference | null>(null);
  const [isLate, setIsLate] = useState(false);
  const settled = isLate || ((fontsLoaded || fontsFailed !== null) && stored !== null);
  useEffect(() => {
    void beginInstallation()
      .then(() => readThemePreference())
      .then(setStored);
    const timer = setTimeout(() => setIsLate(true), LIMIT_MS);
    return () => clearTimeout(timer);
  }, []);
  useEffect(() => {
    if (settled) hideSplashScreen();
  }, [settled]);

  if (!settled) return null;
  return (
    <AppearanceProvider stored={stored}>
      <ThemedSystemBars />
      <ThemedStack />
    </AppearanceProvider>
  );
}

/** An unpainted screen would flash light in the dark scheme. */
function ThemedStack() {
  return <Stack screenOptions={{ headerShown: false, title: "Tovrek Gym", contentStyle: { backgroundColor: useThemeColors().background } }} />;
}

function ThemedSystemBars() {
  const style = useAppearanceScheme() === "dark" ? "light" : "dark";
  return (
    <>
      <StatusBar style={style} />
      <NavigationBar style={style} />
    </>
  );
}
