import { useLocalSearchParams } from "expo-router";
import { AnnouncementsScreen } from "@/features/staff-tools/announcements-screen";

export default function AnnouncementsRoute() {
  return <AnnouncementsScreen {...useLocalSearchParams<{ businessId?: string }>()} />;
}
