import { Stack } from "expo-router";
import type { ComponentProps } from "react";
import { useThemeColors } from "@/ui/theme/theme";
import { FollowGym } from "./follow-gym";
import { KeptEntries } from "./kept-entries";

/** The screens of one tab, each with a heading of its own. */
export function TabStackLayout() {
  const colors = useThemeColors();
  return <Stack layout={followGym} screenLayout={keepEntries} screenOptions={{ headerShown: false, contentStyle: { backgroundColor: colors.background } }} />;
}

/** The router calls both as functions, which may hold no state of their own. */
const followGym = ({ navigation, children }: ComponentProps<typeof FollowGym>) => <FollowGym navigation={navigation}>{children}</FollowGym>;
const keepEntries = ({ navigation, children }: ComponentProps<typeof KeptEntries>) => <KeptEntries navigation={navigation}>{children}</KeptEntries>;
