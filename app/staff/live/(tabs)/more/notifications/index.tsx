/*
 * Shows the notifications screen, which gets no props from the route.
 */
import { NotificationsScreen } from "@/features/staff-tools/notifications/notifications-screen";

export default function NotificationsRoute() {
  return <NotificationsScreen />;
}
