import { Stack } from "expo-router";
import { useThemeColors } from "@/ui/theme/theme";

/** The screens of one tab, each with a heading of its own. */
export function TabStackLayout() {
  const colors = useThemeColors();
  return <Stack screenOptions={{ headerShown: false, contentStyle: { backgroundColor: colors.background } }} />;
}
