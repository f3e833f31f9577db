import { Stack } from "expo-router";
import type { ComponentProps } from "react";
import { useThemeColors } from "@/ui/theme/theme";
import { FollowGym } from "./follow-gym";
import { KeptEntries, WayBack } from "./way-back";

/** The screens of one tab, each with a heading of its own. */
export function TabStackLayout() {
  const colors = useThemeColors();
  return <Stack layout={aroundAll} screenLayout={keepEntries} screenOptions={{ headerShown: false, contentStyle: { backgroundColor: colors.background } }} />;
}

/** The router calls both as functions, which may hold no state of their own. */
const aroundAll = ({ navigation, children }: ComponentProps<typeof FollowGym>) => (
  <FollowGym navigation={navigation}>
    <WayBack navigation={navigation}>{children}</WayBack>
  </FollowGym>
);
const keepEntries = ({ route, children }: ComponentProps<typeof KeptEntries>) => <KeptEntries route={route}>{children}</KeptEntries>;
