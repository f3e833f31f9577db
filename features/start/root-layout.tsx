import "./background-sync-task";
import { Stack } from "expo-router";
import { useEffect } from "react";
import { useFonts } from "@/platform/page/fonts";
import { hideSplashScreen, holdSplashScreen } from "@/platform/page/splash-screen";
import { StatusBar } from "@/platform/page/status-bar";
import { AppearanceProvider, useAppearanceScheme } from "@/ui/theme/appearance";
import { fontSources } from "@/ui/theme/fonts";
import { useThemeColors } from "@/ui/theme/theme";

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
