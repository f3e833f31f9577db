/*
 * Shows the notifications tab inside the online shell, which supplies the gym and the role, and
 * lets the role decide between the inbox and a notice that there is no access.
 */
import { canSeeStaffNotifications } from "@/features/frame/staff-notifications";
import { type OnlineTabContext, OnlineTabShell } from "@/features/shell/online-tab-shell";
import { NoAccessState } from "@/ui/blocks/state-panels";
import { AllowedNotifications } from "./allowed-notifications";

/** What the gym tells its owner and admins. */
export function NotificationsScreen() {
  return (
    <OnlineTabShell title="Notifications" intro="What needs your attention at this gym.">
      {({ businessId, role }) => <NotificationsSection businessId={businessId} role={role} />}
    </OnlineTabShell>
  );
}

export function NotificationsSection({ businessId, role }: Pick<OnlineTabContext, "businessId" | "role">) {
  // The inbox hook runs inside `AllowedNotifications`, so a role without access never mounts it
  // and sends no request for the list.
  return canSeeStaffNotifications(role) ? <AllowedNotifications businessId={businessId} /> : <NoAccessState section="Staff notifications" />;
}
