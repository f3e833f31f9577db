import { Tabs } from "expo-router";

export function StaffTabsLayout() {
  return <Tabs screenOptions={{ headerShown: false }} />;
}
