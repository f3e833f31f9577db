import { Stack } from "expo-router";

export function TabStackLayout() {
  return <Stack screenOptions={{ headerShown: false }} />;
}
