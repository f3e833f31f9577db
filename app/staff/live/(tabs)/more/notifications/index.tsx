import { useLocalSearchParams } from "expo-router";
import { NotificationsScreen } from "@/features/staff-tools/notifications-screen";

export default function NotificationsRoute() {
  return <NotificationsScreen {...useLocalSearchParams<{ businessId?: string }>()} />;
}
