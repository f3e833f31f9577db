import { Stack } from "expo-router";

export function LiveStaffLayout() {
  return <Stack screenOptions={{ headerShown: false }} />;
}
