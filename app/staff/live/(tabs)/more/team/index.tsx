/*
 * Shows the team screen, with an optional businessId from the address.
 */
import { useLocalSearchParams } from "expo-router";
import { TeamScreen } from "@/features/team/roster/team-screen";

export default function TeamRoute() {
  return <TeamScreen {...useLocalSearchParams<{ businessId?: string }>()} />;
}
