/*
 * Shows the screen for adding a member, with an optional businessId from the address.
 */
import { useLocalSearchParams } from "expo-router";
import { LiveMemberAddScreen } from "@/features/front-desk/add-member/live-member-add-screen";

export default function LiveMemberAddRoute() {
  return <LiveMemberAddScreen {...useLocalSearchParams<{ businessId?: string }>()} />;
}
