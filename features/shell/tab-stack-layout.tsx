import { Stack } from "expo-router";
import type { ComponentProps } from "react";
import { useThemeColors } from "@/ui/theme/theme";
import { KeptEntries } from "./kept-entries";

/** The screens of one tab, each with a heading of its own. */
export function TabStackLayout() {
  const colors = useThemeColors();
  return <Stack screenLayout={keepEntries} screenOptions={{ headerShown: false, contentStyle: { backgroundColor: colors.background } }} />;
}

/** The router calls it as a function, which may hold no state of its own. */
const keepEntries = ({ navigation, children }: ComponentProps<typeof KeptEntries>) => <KeptEntries navigation={navigation}>{children}</KeptEntries>;
