/*
 * Shows the staff home screen, with an optional businessId taken from the address.
 */
import { useLocalSearchParams } from "expo-router";
import { LiveStaffHomeScreen } from "@/features/home/today/live-staff-home-screen";

export default function LiveStaffHomeRoute() {
  return <LiveStaffHomeScreen {...useLocalSearchParams<{ businessId?: string }>()} />;
}
