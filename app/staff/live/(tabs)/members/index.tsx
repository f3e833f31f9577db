/*
 * Shows the members screen, with an optional businessId and segment taken from the address.
 */
import { useLocalSearchParams } from "expo-router";
import { LiveMembersScreen } from "@/features/front-desk/members/live-members-screen";

export default function LiveMembersRoute() {
  return <LiveMembersScreen {...useLocalSearchParams<{ businessId?: string; segment?: string }>()} />;
}
