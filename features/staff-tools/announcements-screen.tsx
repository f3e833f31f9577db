/*
 * Shows the not-built-yet placeholder under the title Announcements and ignores its props.
 */
import { NotBuiltYet } from "@/ui/not-built-yet";

export function AnnouncementsScreen(_props: { businessId?: string }) {
  return <NotBuiltYet title="Announcements" />;
}
