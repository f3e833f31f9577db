/*
 * Puts a placeholder block with the title "Notifications" on the screen.
 */
import { NotBuiltYet } from "@/ui/not-built-yet";

export function NotificationsScreen(_props: { businessId?: string }) {
  return <NotBuiltYet title="Notifications" />;
}
