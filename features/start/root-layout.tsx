import "./background-sync-task";
import { Stack } from "expo-router";
import { useEffect, useState } from "react";
import { useFonts } from "@/platform/page/fonts";
import { hideSplashScreen, holdSplashScreen } from "@/platform/page/splash-screen";
import { StatusBar } from "@/platform/page/status-bar";
import { AppearanceProvider, useAppearanceScheme } from "@/ui/theme/appearance";
import { fontSources } from "@/ui/theme/fonts";
import { useThemeColors } from "@/ui/theme/theme";

holdSplashScreen();

/** Then the phone's own fonts do. */
const FONTS_LIMIT_MS = 5_000;

/** Everything is drawn inside it. The splash screen stays until the fonts are there, have failed or take too long. */
export function RootLayout() {
  const [fontsLoaded, fontsFailed] = useFonts(fontSources);
  const [fontsLate, setFontsLate] = useState(false);
  const settled = fontsLoaded || fontsFailed !== null || fontsLate;
  useEffect(() => {
    const timer = setTimeout(() => setFontsLate(true), FONTS_LIMIT_MS);
    return () => clearTimeout(timer);
  }, []);
  useEffect(() => {
    if (settled) hideSplashScreen();
  }, [settled]);

  if (!settled) return null;
  return (
    <AppearanceProvider>
      <ThemedStatusBar />
      <ThemedStack />
    </AppearanceProvider>
  );
}

/** An unpainted screen would flash light in the dark scheme. */
function ThemedStack() {
  return <Stack screenOptions={{ headerShown: false, title: "Tovrek Gym", contentStyle: { backgroundColor: useThemeColors().background } }} />;
}

function ThemedStatusBar() {
  return <StatusBar style={useAppearanceScheme() === "dark" ? "light" : "dark"} />;
}
