/*
 * Shows one member's details: memberId comes from the path, and businessId may come with it.
 */
import { useLocalSearchParams } from "expo-router";
import { LiveMemberDetailScreen } from "@/features/members/live-member-detail-screen";

export default function LiveMemberDetailRoute() {
  return <LiveMemberDetailScreen {...useLocalSearchParams<{ memberId: string; businessId?: string }>()} />;
}
