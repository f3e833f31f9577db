/*
 * Shows the check-in of the member named in the path, with an optional businessId.
 */
import { useLocalSearchParams } from "expo-router";
import { LiveCheckInScreen } from "@/features/front-desk/check-in/live-check-in-screen";

export default function LiveCheckInRoute() {
  return <LiveCheckInScreen {...useLocalSearchParams<{ memberId: string; businessId?: string }>()} />;
}
