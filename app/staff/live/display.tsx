/*
 * Shows the gym display, outside the tabs' layout, with an optional businessId from the address.
 */
import { useLocalSearchParams } from "expo-router";
import { LiveGymDisplayScreen } from "@/features/attendance/display/live-gym-display-screen";

export default function LiveGymDisplayRoute() {
  return <LiveGymDisplayScreen {...useLocalSearchParams<{ businessId?: string }>()} />;
}
