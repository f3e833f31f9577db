import "./background-sync-task";
import { Stack } from "expo-router";
import { useEffect } from "react";
import { useFonts } from "@/platform/fonts";
import { hideSplashScreen, holdSplashScreen } from "@/platform/splash-screen";
import { StatusBar } from "@/platform/status-bar";
import { AppearanceProvider, useAppearanceScheme } from "@/ui/appearance";
import { fontSources } from "@/ui/fonts";
import { useThemeColors } from "@/ui/theme";

holdSplashScreen();

/** Everything is drawn inside it. The splash screen stays until the fonts are there, or have failed. */
export function RootLayout() {
  const [fontsLoaded, fontsFailed] = useFonts(fontSources);
  const settled = fontsLoaded || fontsFailed !== null;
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
