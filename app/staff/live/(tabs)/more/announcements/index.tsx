/*
 * Shows the announcements screen, which gets no props from the route.
 */
import { AnnouncementsScreen } from "@/features/staff-tools/announcements/announcements-screen";

export default function AnnouncementsRoute() {
  return <AnnouncementsScreen />;
}
