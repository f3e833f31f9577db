/*
 * Shows the settings screen, with an optional businessId from the address.
 */
import { useLocalSearchParams } from "expo-router";
import { SettingsScreen } from "@/features/settings/settings-screen";

export default function SettingsRoute() {
  return <SettingsScreen {...useLocalSearchParams<{ businessId?: string }>()} />;
}
