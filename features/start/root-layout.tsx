import "./background-sync-task";
import { Stack } from "expo-router";
import { useEffect, useState } from "react";
import { StyleSheet } from "react-native";
import { SafeAreaProvider } from "react-native-safe-area-context";
import { NewBuild } from "@/features/frame/new-build";
import { redrawsForLateFonts, useFonts } from "@/platform/page/fonts";
import { hideSplashScreen, holdSplashScreen } from "@/platform/page/splash-screen";
import { NavigationBar, StatusBar } from "@/platform/page/system-bars";
import { TextScaleProvider } from "@/ui/text/text-scale";
import { AppearanceProvider, useAppearanceScheme } from "@/ui/theme/appearance";
import { fontSources } from "@/ui/theme/fonts";
import { useThemeColors } from "@/ui/theme/theme";
import { beginInstallation } from "./first-launch";

holdSplashScreen();

/** How long the start waits for fonts and storage: then the phone's own fonts and scheme do, and what an earlier installation left may stay. */
const LIMIT_MS = 5_000;

/**
 * Everything is drawn inside it. The splash screen stays until the fonts are there or have failed and the chosen look is known,
 * so that no start flashes in the other one, or until that takes too long. The first screen begins its work behind it.
 */
export function RootLayout() {
  const [fontsLoaded, fontsFailed] = useFonts(fontSources);
  const [hasBegun, setHasBegun] = useState(false);
  const [isLookKnown, setIsLookKnown] = useState(false);
  const [isLate, setIsLate] = useState(false);
  const areFontsSettled = fontsLoaded || fontsFailed !== null;
  const settled = isLate || (areFontsSettled && isLookKnown);
  useEffect(() => {
    void beginInstallation().then(() => setHasBegun(true));
    const timer = setTimeout(() => setIsLate(true), LIMIT_MS);
    return () => clearTimeout(timer);
  }, []);
  useEffect(() => {
    if (settled) hideSplashScreen();
  }, [settled]);

  // Nothing may read what an earlier installation stored.
  const mayBegin = hasBegun && (areFontsSettled || redrawsForLateFonts);
  if (!mayBegin && !isLate) return null;
  return (
    // In browsers the router itself tells of no bars and notches.
    <SafeAreaProvider style={!settled && styles.unseen}>
      <AppearanceProvider onKnown={() => setIsLookKnown(true)}>
        <ThemedSystemBars />
        <TextScaleProvider>
          <ThemedStack />
          <NewBuild />
        </TextScaleProvider>
      </AppearanceProvider>
    </SafeAreaProvider>
  );
}

const styles = StyleSheet.create({ unseen: { opacity: 0 } });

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
